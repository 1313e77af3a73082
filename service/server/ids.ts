import { randomInt } from 'node:crypto';

const CHARACTERS = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789';

/** Screen addresses and their patterns rely on ids of 24 ASCII letters and digits. */
export function newId(): string {
  return Array.from({ length: 24 }, () => CHARACTERS[randomInt(CHARACTERS.length)]).join('');
}
