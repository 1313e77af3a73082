import { AudioLevel } from '../../audio/level.ts';

/** Input level of the active source. */
export const sourceLevel = new AudioLevel();
