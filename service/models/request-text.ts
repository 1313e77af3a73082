import { atHome } from '../server/at-home.ts';
import type { ModelServer } from '../server/settings.ts';
import { type AnswerForm, aRecord } from './answer-form.ts';
import { isFormFirst, watchReading } from './form-first.ts';
import { ModelFailure, requestModel } from './model-server.ts';
import type { Usage } from './wrong-set-up.ts';

interface Message {
  /** Text, or a list of its parts. */
  content?: unknown;
  /** Thoughts, among which some servers put the whole answer. They go by either name. */
  reasoning_content?: unknown;
  reasoning?: unknown;
  /** Why a model gives no answer. */
  refusal?: unknown;
}

interface Answer {
  choices?: { message?: Message; finish_reason?: string }[];
  usage?: Usage;
  isInPieces?: boolean;
}

interface Wanted {
  /** Talk that the request begins with, if any. */
  talk?: string;
  /** Parts of the answer, where it is no free text. */
  form?: AnswerForm;
  /** Longest answer in tokens. */
  longest: number;
  /** Time at which nobody waits for the text any more. */
  deadline?: number;
  /** Whether somebody waits for the text. It goes before all others, and `stopped` ends the work on it. */
  isAwaited?: boolean;
  stopped?: AbortSignal;
}

const schemaOf = (form: AnswerForm) => ({
  type: 'json_schema',
  json_schema: { name: 'answer', strict: true, schema: aRecord(form) },
});

/** Asks for a text while it is written, so that a server's silence tells that it has been ended. */
const IN_PIECES = { stream: true, stream_options: { include_usage: true } };

/** Time for which such a server may say nothing, as while a small computer reads a long talk, and the same where somebody waits. */
const [PATIENCE_MS, PATIENCE_OF_PEOPLE_MS] = [5 * 60_000, 60_000];

/** Wishes on how a model writes. Some servers refuse one or more of them, and get the next. */
function wishesFor({ longest, form }: Pick<Wanted, 'longest' | 'form'>): Record<string, unknown>[] {
  const wishes = [{ temperature: 0.2, max_tokens: longest }, { temperature: 0.2 }, {}];
  const all = form ? wishes.flatMap((wish) => [{ ...wish, response_format: schemaOf(form) }, wish]) : wishes;
  // Whatever else a server refuses, its silence is to show.
  return all.flatMap((wish) => [{ ...wish, ...IN_PIECES }, wish]);
}

/** How many of these wishes each server has refused, with a form and without one. */
const refused = new Map<string, { wishes: number; time: number }>();

/** Time after which a server gets all wishes again: it may have refused a single one, or have another model. */
const REFUSED_MS = 10 * 60_000;

function countRefused(name: string): number {
  const { wishes = 0, time = 0 } = refused.get(name) ?? {};
  return Date.now() - time < REFUSED_MS ? wishes : 0;
}

async function request(
  server: ModelServer,
  messages: object[],
  { deadline, stopped, isAwaited = false, ...asked }: Wanted,
): Promise<Answer | null> {
  const serverName = `${server.address} ${server.model}`;
  const wanted = asked.talk && isFormFirst(serverName) ? { ...asked, form: undefined } : asked;
  const name = `${serverName} ${wanted.form !== undefined}`;
  const wishes = wishesFor(wanted);
  const known = countRefused(name);
  let hasFailed = false;
  for (let place = known; ; place++) {
    const wish = wishes[place]!;
    const body = JSON.stringify({ model: server.model, messages, ...wish });
    const patienceMs = isAwaited ? PATIENCE_OF_PEOPLE_MS : PATIENCE_MS;
    try {
      const answer = (await requestModel(server, 'chat/completions', body, {
        deadline,
        stopped,
        talk: wanted.talk,
        isAwaited,
        patienceMs: wish.stream ? patienceMs : undefined,
      })) as Answer | null;
      const wishesRefused = wish.stream && !answer?.isInPieces ? place + 1 : place;
      // One that only failed may just have been starting.
      if (!hasFailed && wishesRefused > known) refused.set(name, { wishes: wishesRefused, time: Date.now() });
      watchReading(serverName, wanted, answer?.usage);
      return answer;
    } catch (error) {
      // Some servers fail at a form instead of refusing it.
      const codes = 'response_format' in wish ? ['model_refused', 'model_failed'] : ['model_refused'];
      const isRefusal = error instanceof ModelFailure && codes.includes(error.code);
      if (!isRefusal || place === wishes.length - 1) throw error;
      hasFailed ||= error.code === 'model_failed';
    }
  }
}

/** When a server's model has last kept to no form, whatever the server says. */
const ignored = new Map<string, number>();

/** Whether a model has lately kept to no form. `isSeen` notes that it was just so. */
export const ignoresForms = atHome(
  'tell whether forms are ignored',
  async (server?: ModelServer, isSeen = false): Promise<boolean> => {
    const name = `${server?.address} ${server?.model}`;
    if (isSeen) ignored.set(name, Date.now());
    return Date.now() - (ignored.get(name) ?? 0) < REFUSED_MS;
  },
);

/** Requests a text. Whichever thread needs it, the process that answers knows all others. */
export const requestText = atHome('request a text', request);
