import { kind } from '../server/store.ts';
import type { Heard } from '../writing/hear-recording.ts';

/** Recordings as far as they were heard, so that nothing is heard twice; the id is the meeting's. */
export const hearings = kind<
  Heard & {
    /** The recording's name and its length in seconds. */
    file: string;
    duration: number;
  }
>('hearings');
