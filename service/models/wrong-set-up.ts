import { ANY_MODEL, type ModelServer } from '../server/settings.ts';

/** Answer of a server that gives no text. */
export interface RefusingAnswer {
  status: number;
  /** What the server says of it. */
  text: string;
  /** Time after which it wants to be asked again, if it says so. */
  pauseSeconds?: number;
}

const nameOf = ({ setting }: ModelServer) =>
  setting === 'NOTERRA_SPEECH' ? 'speech server' : 'language server';

/** Address without a password that may stand in it. */
function shownAddress({ address }: ModelServer): string {
  const { origin, pathname } = new URL(address);
  return origin + pathname;
}

const AS_IN_README = 'as the README of Noterra says under “Models”';

const TOO_LONG =
  /context.{0,20}(?:length|size|window)|maximum context|prompt is too long|request too large|too many (?:input )?tokens/i;

/** Whether a server doesn't have the model that it was asked for. */
const lacksModel = ({ status, text }: RefusingAnswer): boolean =>
  status === 404
    ? /\bmodels?\b/i.test(text) && !/<html/i.test(text)
    : status === 400 && /\b(?:invalid|no such|unknown|valid) model\b|model_not_found/i.test(text);

/** What to do about a server at whose address nothing answers. */
export const adviseOnSilence = (server: ModelServer): string =>
  `Nothing answers at ${shownAddress(server)}, where the ${nameOf(server)} should be. Start it, or change ${server.setting}_URL.`;

/** What to do about a server that can't be used as it is set up. Undefined where its answer tells of nothing like that. */
export function adviseOn(server: ModelServer, answer: RefusingAnswer): string | undefined {
  const { key, model, setting } = server;
  const { status, text, pauseSeconds } = answer;
  const it = nameOf(server);
  if (status === 401 || status === 403) {
    return key
      ? `The ${it} refuses its key. Change ${setting}_KEY.`
      : `The ${it} asks for a key. Set ${setting}_KEY.`;
  }
  // Too many requests in a minute are told with the same words, and with the time to wait.
  if (status === 402 || (status === 429 && !pauseSeconds && /billing|quota/i.test(text))) {
    return `The account at the ${it} has no credit left.`;
  }
  if (/more system memory/i.test(text)) {
    return `The model “${model}” needs more memory than its computer has. Choose a smaller one in ${setting}_NAME.`;
  }
  if (/no models? loaded/i.test(text)) return `The ${it} has no model loaded. Load one there.`;
  if (lacksModel(answer)) {
    if (model === ANY_MODEL) return `The ${it} has several models. Set ${setting}_NAME to the name of one.`;
    return `The ${it} has no model named “${model}”. Add it there, ${AS_IN_README}, or change ${setting}_NAME.`;
  }
  // Redirects aren't followed, and pages for people are no answers.
  if (status < 400 || status === 404 || status === 405) {
    return `The ${it} is not at ${shownAddress(server)}. Change ${setting}_URL: most such addresses end in /v1.`;
  }
}

/** Whether several requests at once were too much for a server, which then ends all of them. */
export const isFull = ({ text }: RefusingAnswer): boolean => /context size has been exceeded/i.test(text);

/** Whether a server's refusal says that it takes less at once than it was sent. */
export const isTooLong = ({ text }: RefusingAnswer): boolean => TOO_LONG.test(text);

/** What to do about that. */
export const adviseOnLength = (server: ModelServer): string =>
  `This is too long for the ${nameOf(server)}. Let it take more at once, ${AS_IN_README}.`;

/** Numbers of tokens that a server has read and written. */
export interface Usage {
  prompt_tokens?: number;
  completion_tokens?: number;
  /** How much of what it has read a server had kept from before. Many don't tell. */
  prompt_tokens_details?: { cached_tokens?: number } | null;
}

/** Letters of a token in the long run, at most. */
const LETTERS = 5;

/** Least that servers take at once. Some count only what they hadn't read before, which is less for most tasks on a talk. */
const LEAST_AT_ONCE = 2000;

/** By how many tokens a server's count may differ from the most that it takes at once. */
const MOST_OFF = 4;

/**
 * Whether a server has read only a part of what it was sent, as Ollama does without a word: about as many tokens as it takes
 * at once, which is a round number.
 */
export function isCutShort(sent: string, { prompt_tokens: read = 0 }: Usage = {}): boolean {
  const isRound = [1000, 1024].some((step) => (read + MOST_OFF) % step <= 2 * MOST_OFF);
  return isRound && read >= LEAST_AT_ONCE && read * LETTERS < sent.length;
}
