import { AudioLevel } from '../../audio/level.ts';

/** The input level of the source that feeds a meeting. */
export const sourceLevel = new AudioLevel();
