import { findNumbers, NUMBER_WORD } from './numbers.ts';

/** Number of things that a prompt asks for, as in "three bullet points". */
export function countIn(prompt: string, things: string): number | undefined {
  const pattern = new RegExp(`\\b(\\d{1,2}|${NUMBER_WORD})[ -](?:\\w+ )?(?:${things})\\b`, 'i');
  return findNumbers(pattern.exec(prompt)?.[1] ?? '')[0]?.value;
}
