import { Refusal } from '../server/refusal.ts';

/** Longest texts, in characters, that are worked on sooner than a thread could be asked. */
export const SHORT = 10_000;

/** The same for texts that are only searched, such as a meeting's notes and transcript. */
const SHORT_MATERIAL = 300_000;

/**
 * Changes a text at once or, when it or what is given with it is long, beside the process that answers. One that would take too long stays as it
 * is, since nobody may lose it or the rest of the meeting.
 */
export async function changeText<Given extends unknown[]>(
  atOnce: (text: string, ...given: Given) => string,
  inThread: (text: string, ...given: Given) => Promise<string>,
  text: string,
  ...given: Given
): Promise<string> {
  const isShort = text.length <= SHORT && JSON.stringify(given).length <= SHORT_MATERIAL;
  if (isShort) return atOnce(text, ...given);
  try {
    return await inThread(text, ...given);
  } catch (error) {
    if (error instanceof Refusal) return text;
    throw error;
  }
}
