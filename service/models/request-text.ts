import { atHome } from '../server/at-home.ts';
import { inTurn } from '../server/in-turn.ts';
import type { ModelServer } from '../server/settings.ts';
import { ModelFailure, requestModel } from './model-server.ts';
import type { Usage } from './wrong-set-up.ts';

interface Answer {
  choices?: { message?: { content?: unknown }; finish_reason?: string }[];
  usage?: Usage;
}

interface Wanted {
  /** Talk that the request begins with, if any. */
  talk?: string;
  /** Longest answer in tokens. */
  longest: number;
  /** Time at which nobody waits for the text any more. */
  deadline?: number;
  /** Ends the work on what somebody waits for. */
  stopped?: AbortSignal;
}

/** Wishes on how a model writes. Some servers refuse one or both of them, and get the next. */
const wishesFor = (longest: number) => [{ temperature: 0.2, max_tokens: longest }, { temperature: 0.2 }, {}];

/** How many of these wishes each server has refused. */
const refused = new Map<string, number>();

async function request(
  server: ModelServer,
  messages: object[],
  { longest, deadline, stopped }: Wanted,
): Promise<Answer | null> {
  const name = `${server.address} ${server.model}`;
  const wishes = wishesFor(longest);
  for (let place = refused.get(name) ?? 0; ; place++) {
    const body = JSON.stringify({ model: server.model, messages, ...wishes[place] });
    try {
      const answer = await requestModel(server, 'chat/completions', body, { deadline, stopped });
      refused.set(name, place);
      return answer as Answer | null;
    } catch (error) {
      const isRefusal = error instanceof ModelFailure && !error.isPassing;
      if (!isRefusal || place === wishes.length - 1) throw error;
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
