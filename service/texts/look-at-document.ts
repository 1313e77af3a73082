import { beside } from '../server/beside.ts';

export const { readDocument } = beside<typeof import('./read-document.ts')>(
  new URL('./read-document.ts', import.meta.url),
);
