import { tasksOf, unlessTooLong } from '../server/text-tasks.ts';

// The door to all that reads talks to tell who speaks.

const voices = tasksOf<typeof import('./name-voices.ts')>(new URL('./name-voices.ts', import.meta.url));

/** Nobody is named in a talk that takes too long. */
export const nameVoices = unlessTooLong(voices.nameVoices, () => ({ names: new Map(), isAboutGuest: false }));
