import { Refusal } from '../server/refusal.ts';

/** Longest texts, in characters, that are worked on sooner than a thread could be asked. */
export const SHORT = 10_000;

/**
 * Changes a text at once or, when it is long, beside the process that answers. One that would take too long stays as it is,
 * since nobody may lose it or the rest of the meeting.
 */
export async function changeText<Given extends unknown[]>(
  atOnce: (text: string, ...given: Given) => string,
  inThread: (text: string, ...given: Given) => Promise<string>,
  text: string,
  ...given: Given
): Promise<string> {
  if (text.length <= SHORT) return atOnce(text, ...given);
  try {
    return await inThread(text, ...given);
  } catch (error) {
    if (error instanceof Refusal) return text;
    throw error;
  }
}
