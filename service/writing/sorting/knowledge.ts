import { readMemoryNetwork, readNetworks } from '../learning/learned-file.ts';

/** What was learned from marked talks by `learn.ts`, and from marked categories by `learn-categories.ts`. */
export const TALKS_FILE = new URL('./learned.bin', import.meta.url);
export const CATEGORIES_FILE = new URL('./learned-categories.bin', import.meta.url);

export const readTalkNetwork = () => readMemoryNetwork(TALKS_FILE);
export const readCategoryNetwork = () => readNetworks(CATEGORIES_FILE)[0]!;
