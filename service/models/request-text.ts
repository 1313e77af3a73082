import { atHome } from '../server/at-home.ts';
import { inTurn } from '../server/in-turn.ts';
import type { ModelServer } from '../server/settings.ts';
import { type AnswerForm, aRecord } from './answer-form.ts';
import { isFormFirst, watchReading } from './form-first.ts';
import { ModelFailure, requestModel } from './model-server.ts';
import type { Usage } from './wrong-set-up.ts';

interface Message {
  /** Text, or a list of its parts. */
  content?: unknown;
  /** Thoughts, among which some servers put the whole answer. */
  reasoning_content?: unknown;
  /** Why a model gives no answer. */
  refusal?: unknown;
}

interface Answer {
  choices?: { message?: Message; finish_reason?: string }[];
  usage?: Usage;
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
  /** Ends the work on what somebody waits for. */
  stopped?: AbortSignal;
}

const schemaOf = (form: AnswerForm) => ({
  type: 'json_schema',
  json_schema: { name: 'answer', strict: true, schema: aRecord(form) },
});

/** Wishes on how a model writes. Some servers refuse one or more of them, and get the next. */
function wishesFor({ longest, form }: Pick<Wanted, 'longest' | 'form'>): object[] {
  const wishes = [{ temperature: 0.2, max_tokens: longest }, { temperature: 0.2 }, {}];
  return form ? wishes.flatMap((wish) => [{ ...wish, response_format: schemaOf(form) }, wish]) : wishes;
}

/** How many of these wishes each server has refused, with a form and without one. */
const refused = new Map<string, number>();

async function request(
  server: ModelServer,
  messages: object[],
  { deadline, stopped, ...asked }: Wanted,
): Promise<Answer | null> {
  const serverName = `${server.address} ${server.model}`;
  const wanted = asked.talk && isFormFirst(serverName) ? { ...asked, form: undefined } : asked;
  const name = `${serverName} ${wanted.form !== undefined}`;
  const wishes = wishesFor(wanted);
  let hasFailed = false;
  for (let place = refused.get(name) ?? 0; ; place++) {
    const body = JSON.stringify({ model: server.model, messages, ...wishes[place] });
    try {
      const answer = (await requestModel(server, 'chat/completions', body, {
        deadline,
        stopped,
      })) as Answer | null;
      // One that only failed may just have been starting.
      if (!hasFailed) refused.set(name, place);
      watchReading(serverName, wanted, answer?.usage);
      return answer;
    } catch (error) {
      const wish = wishes[place]!;
      // Some servers fail at a form instead of refusing it.
      const codes = 'response_format' in wish ? ['model_refused', 'model_failed'] : ['model_refused'];
      const isRefusal = error instanceof ModelFailure && codes.includes(error.code);
      if (!isRefusal || place === wishes.length - 1) throw error;
      hasFailed ||= error.code === 'model_failed';
    }
  }
}

/** Requests a text. Those on one talk wait for each other, whichever thread needs them. */
export const requestText = atHome(
  'request a text',
  (server: ModelServer, messages: object[], wanted: Wanted): Promise<Answer | null> => {
    const { talk, stopped } = wanted;
    const work = () => request(server, messages, wanted);
    if (!talk) return work();
    // Servers keep what they have read of the last request, which the next one on the same talk begins with.
    const inTurnOfTalk = () => inTurn(`talk ${talk}`, work);
    // Somebody waits for what can be stopped, so that it goes before all texts but the one that is being written.
    return stopped ? inTurnOfTalk() : inTurn(`texts on ${talk}`, inTurnOfTalk);
  },
);
