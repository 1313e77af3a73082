import { tasksOf } from '../server/text-tasks.ts';

// The door to what only turns a whole text into another form.

export const { letterText, plainText, readableText } = tasksOf<typeof import('./html.ts')>(
  new URL('./html.ts', import.meta.url),
);
