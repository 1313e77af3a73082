import { readNetworks, writeNetworks } from '../learning/learned-file.ts';
import type { Learned } from '../learning/network.ts';

// What was learned from marked talks by `learn.ts`, and from marked categories by `learn-categories.ts`. It is read once it is
// needed.

export const TALKS_FILE = new URL('./learned.bin', import.meta.url);
export const CATEGORIES_FILE = new URL('./learned-categories.bin', import.meta.url);

export const saveTalkNetwork = (network: Learned, examples: unknown[]): void =>
  writeNetworks(TALKS_FILE, [network], examples);
export const saveCategoryNetwork = (network: Learned, examples: unknown[]): void =>
  writeNetworks(CATEGORIES_FILE, [network], examples);

let talks: Learned | undefined;
export function readTalkNetwork(): Learned {
  talks ??= readNetworks(TALKS_FILE)[0]!;
  return talks;
}

let categories: Learned | undefined;
export function readCategoryNetwork(): Learned {
  categories ??= readNetworks(CATEGORIES_FILE)[0]!;
  return categories;
}
