import { UNCLEAR } from '../../transcripts/notices.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import type { Mention } from '../amounts/mentions.ts';
import { ROLES, type Role } from '../amounts/roles.ts';
import { readNetworks } from '../learning/learned-file.ts';
import { read, type Trail } from '../learning/network.ts';
import { tracesIn } from '../learning/traces.ts';
import type { Spoken } from '../reading/remarks.ts';

// How probable it is that an amount or a time of a talk is somebody's pay, notice or start. A small network tells it by the
// words around, the question before, the reply, and all other amounts and times: it has learned from marked talks.

/** Where a sentence goes on to something else. */
const PARTS = /[.,;:!?]\s| (?:and|but|so|because|though|although|plus|or) /;

/** How much larger an amount is than another, in steps that tell a wish from a bonus. */
const compare = (value: number, other: number) =>
  [0.2, 0.7, 0.999, 1.001, 1.35, 2, 10].filter((step) => value / other > step).length;

/** Furthest question, and furthest reply, in sentences. */
const FURTHEST = 6;
/** Furthest word of the same sentence, in characters, as some recognisers part none. */
const FURTHEST_WORD = 300;

/** Whether a trace is a single word. Only near an amount does it matter much how words stand together. */
const isWord = (trace: string) => !trace.includes(' ');

/** Traces of each amount and time, for the network. */
export function trailsOfMentions(sentences: Spoken[], mentions: Mention[], isClient: boolean): Trail[] {
  const known = new Map<number, string[]>();
  const tracesAt = (place: number) => {
    const traces = known.get(place) ?? tracesIn(sentences[place]!.text);
    known.set(place, traces);
    return traces;
  };
  const wordsAt = (place = -1) => (sentences[place] ? tracesAt(place).filter(isWord) : []);
  const questionBefore = (place = 0) => {
    const near = sentences.slice(Math.max(0, place - FURTHEST), place);
    // What couldn't be made out was the answer.
    const at = near.findLastIndex(({ text }) => text.endsWith('?') || text === UNCLEAR);
    return at < 0 || near[at]!.text === UNCLEAR ? undefined : place - near.length + at;
  };
  const replyAfter = (place: number) => {
    const { line } = sentences[place]!;
    const at = sentences.slice(place + 1, place + 1 + FURTHEST).findIndex((other) => other.line !== line);
    return at < 0 ? undefined : place + 1 + at;
  };
  const [pays, times] = [mentions.filter(({ pay }) => pay), mentions.filter(({ time }) => time)];
  const places = new Map([...pays.entries(), ...times.entries()].map(([index, mention]) => [mention, index]));

  return mentions.map((mention) => {
    const { place, start, end, pay, time } = mention;
    const { text, speaker, isTeam } = sentences[place]!;
    const kind = pay ? 'amount' : time?.duration ? 'duration' : 'date';
    const mates = pay ? pays : times;
    const at = places.get(mention)!;
    const traces = new Set([kind, isClient ? 'client' : 'candidate', `${kind} ${isClient}`]);
    const add = (where: string, names: (string | number)[]) => {
      for (const name of names) traces.add(`${where}: ${name}`);
    };

    const before = text.slice(Math.max(0, start - FURTHEST_WORD), start);
    const after = text.slice(end, end + FURTHEST_WORD);
    const [near, next] = [before.split(PARTS).at(-1)!, after.split(PARTS)[0]!];
    add(`${kind} part`, tracesIn(`${near} mentionx ${next}`));
    if (near !== before) add('before', tracesIn(before).filter(isWord));
    if (next !== after) add('after', tracesIn(after).filter(isWord));
    add(kind, [before.trim() ? 'later' : 'first', /\p{L}/u.test(after) ? 'earlier' : 'last']);
    add(kind, [text.endsWith('?') ? 'asks' : 'tells']);
    add(kind, [isTeam ? 'team' : isNamed(speaker) ? 'guest' : 'somebody']);

    const question = questionBefore(place);
    const isSince = (other?: Mention) => other && (question === undefined || other.place > question);
    const answers = [1, 2].findIndex((steps) => !isSince(mates[at - steps]));
    add(`${kind} answers`, question === undefined ? ['none'] : [answers, Math.min(place - question, 4)]);
    if (question !== undefined) {
      if (answers === 0) add('asked', tracesAt(question));
      else add('asked before', wordsAt(question));
      add('earlier question', wordsAt(questionBefore(question)));
    }
    if (question !== place - 1) add('last sentence', wordsAt(place - 1));
    add('next sentence', wordsAt(place + 1));
    const reply = replyAfter(place);
    if (reply !== place + 1) add('reply', wordsAt(reply));

    const [previous, following] = [mates[at - 1], mates[at + 1]];
    if (pay) {
      add('paid', [pay.period, pay.to ? 'range' : 'one', Math.round(Math.log2(pay.from))]);
      add('paid', [mention.isSure ? 'surely' : 'perhaps']);
      for (const [name, mate] of Object.entries({ previous, following })) {
        const size = mate?.pay ? compare(pay.from, mate.pay.from) : 'none';
        add(name, [`${size} ${mate?.place === place ? 'beside' : ''}`]);
      }
    } else {
      add('unit', [/day|week|month|year|fortnight/.exec(time!.text)?.[0] ?? 'none']);
      add('form', [time!.text.split(' ')[0]!.toLowerCase()]);
      add('following', [String(following?.place === place)]);
    }
    return { traces: [...traces] };
  });
}

/** How probable each role is for the mention at a place, and at last that it has none, out of what a network tells. */
export function chancesAt(outputs: Float32Array, place: number): number[] {
  const own = [...outputs.subarray(place * (ROLES.length + 1), (place + 1) * (ROLES.length + 1))];
  const most = Math.max(...own);
  const powers = own.map((output) => Math.exp(output - most));
  const sum = powers.reduce((all, power) => all + power, 0);
  return powers.map((power) => power / sum);
}

export const VALUES_FILE = new URL('./learned-values.bin', import.meta.url);

/** How probable it is for each mention that it tells a role's value. */
export function readRoles(sentences: Spoken[], mentions: Mention[], isClient: boolean) {
  const outputs = read(readNetworks(VALUES_FILE)[0]!, trailsOfMentions(sentences, mentions, isClient));
  return mentions.map((_, at) => {
    const chances = chancesAt(outputs, at);
    return Object.fromEntries(ROLES.map((role, place) => [role, chances[place]!])) as Record<Role, number>;
  });
}
