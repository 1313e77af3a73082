import { beside } from '../server/beside.ts';

/** What a page waits to hear of a recording, which may be long or made to take long. */
export const { isRecording, lengthOfSound } = beside<typeof import('./make-contents.ts')>(
  new URL('./make-contents.ts', import.meta.url),
);
