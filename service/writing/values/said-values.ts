import type { Pay } from '../amounts/amounts.ts';
import { findMentions, type Mention } from '../amounts/mentions.ts';
import { findCurrency, isPayable } from '../amounts/name-currency.ts';
import type { Time } from '../amounts/times.ts';
import { isSameTime, ROLES, type Role } from '../amounts/values.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { sentencesOf } from '../reading/remarks.ts';
import { partSpoken, type Spoken } from '../reading/talk-sentences.ts';
import { readRoles, readValueWeights } from './read-values.ts';
import type { Meant } from './typed-values.ts';
import { areForSeveral, isOfAnother, isReadBack, isSettled } from './whose-value.ts';

/** What a talk tells of somebody's pay and dates. What isn't sure is missing. */
export interface SaidValues {
  /** What a candidate earns, and what they want to earn. */
  now?: Pay;
  wanted?: Pay;
  /** How long a candidate is bound. */
  notice?: string;
  /** When a candidate can start, or a client needs somebody. */
  start?: string;
  /** What a client pays for the position, and what an agency gets. */
  pays?: Pay;
  fee?: Pay;
}

/** How probable a value has to be. */
export const LEAST_CHANCES: Record<Role, number> = {
  now: 0.85,
  wanted: 0.8,
  notice: 0.75,
  start: 0.8,
  pays: 0.85,
  fee: 0.85,
};
/** Share of the highest probability with which a later mention still corrects an earlier one. */
const CORRECTS = 0.95;

/** Whether a time lies ahead. */
function isAhead({ text }: Time): boolean {
  const year = /\b\d{4}\b/.exec(text)?.[0];
  return !year || Number(year) >= new Date().getFullYear();
}

/** Somebody who tells on which day they'll do something else: "I'll come up on Friday and have a look." */
const APPOINTS =
  /\b(?:i|we)['’]ll (?:be in touch|call|come (?:by|over|round|up)|drop|meet|pop|ring|see|send|speak|talk|visit)\b/i;

interface Candidate extends Mention {
  chance: number;
}

/** Probability from which a value speaks against another one, though it's too uncertain to be proposed. */
const LEAST_RIVAL = 0.3;
/** Furthest sentence in which a recruiter reads back what was said. */
const FURTHEST_READ_BACK = 4;
/** How many amounts and times on either side of one may repeat it. */
const FURTHEST_REPEATED = 20;

const isSameValue = ({ pay, time }: Mention, other: Mention) =>
  pay
    ? pay.from === other.pay?.from && pay.period === other.pay.period
    : isSameTime(time!.duration ?? time!.text, other.time?.duration ?? other.time?.text ?? '');

/**
 * The mention that counts: the last of those that are about as probable as the best. Undefined where another value came later
 * and may have taken its place.
 */
function choose(told: Candidate[], rivals: Candidate[]): Candidate | undefined {
  const best = Math.max(...told.map(({ chance }) => chance));
  const chosen = told.findLast(({ chance }) => chance >= best * CORRECTS);
  const isReplaced = [...told, ...rivals].some(
    (one) => chosen && one.place > chosen.place && !isSameValue(one, chosen),
  );
  return isReplaced ? undefined : chosen;
}

/** Whether a position could be paid either. */
const isLike = (pay: Pay, other: Pay) =>
  pay.period === other.period && pay.from > other.from / 2 && pay.from < other.from * 2;

/** Words that tell of an end of a range: "From forty five, and up to fifty two for the right person." */
const OF_ENDS =
  /\b(?:at (?:least|most)|between|cap|ceiling|could do|depending|experienced?|from|go (?:as high|to|up)|good|if (?:he|she|they|you)|junior|limit|max\w*|min(?:imum)?|right (?:candidate|person)|senior|start(?:ing|s)?|stretch|top|up to)\b/i;

/** How probable an end has to be beside a sure one. */
const LEAST_END = 0.6;

/** All that a client would pay, from one end to the other. Undefined where that's unclear. */
function joinPays(told: Candidate[], rivals: Candidate[], sentences: Spoken[]): Pay | undefined {
  const chosen = choose(told, []);
  const last = chosen?.pay;
  if (!chosen || !last) return undefined;
  // Who names both ends at last has settled them.
  const isLast = [...told, ...rivals].every(({ pay, place }) => pay === last || place <= chosen.place);
  if (last.to && isLast) return last;
  const isAlike = ({ pay }: Mention) => pay !== undefined && isLike(pay, last);
  const isWithin = ({ pay }: Candidate) =>
    pay!.from >= last.from && (pay!.to ?? pay!.from) <= (last.to ?? last.from);
  const isEnd = ({ place }: Candidate) => OF_ENDS.test(sentences[place]!.text);
  const ends = rivals.filter((one) => one.chance >= LEAST_END && isEnd(one));
  const all = [...told, ...rivals].filter(isAlike);
  const own = [...told, ...ends].filter(isAlike);
  const isUnclear = all.some((one) => !isWithin(one) && !own.includes(one)) || !own.some(isEnd);
  if (!all.every(isWithin) && isUnclear) return undefined;
  const pays = own.map(({ pay }) => pay!);
  const from = Math.min(...pays.map((pay) => pay.from));
  const to = Math.max(...pays.map((pay) => pay.to ?? pay.from));
  return { ...last, from, to: to > from ? to : undefined };
}

/** What keeps an amount or a time from being a role's value. */
export type Hindrance = 'role' | 'chance' | 'size' | 'past' | 'appointment' | 'share' | 'other' | 'open';

/** Amount or time of a talk, with what it may tell. */
interface Weighed extends Mention {
  chances: Record<Role, number>;
  /** What keeps it from being a role's value; undefined where nothing does. */
  hindranceAs: (role: Role) => Hindrance | undefined;
}

/** Weighs all amounts and times in some sentences. `inMoney` gives pay its currency, as far as that is clear. */
export function weighMentions(sentences: Spoken[], isClient: boolean, countries: string[] = []) {
  const mentions = findMentions(
    sentences.map(({ text }) => text),
    countries,
  );
  const roles = readRoles(readValueWeights(), sentences, mentions, isClient);
  const later = mentions.map(({ pay }) => pay?.currency).find(Boolean);
  /** Pay with its currency: the one that was named, or else that of the country, unless another is named later. */
  const inMoney = (pay?: Pay): Pay | undefined => {
    const name = pay?.currency ?? later;
    const [currency, atHome] = [findCurrency(name, countries), findCurrency(undefined, countries)];
    const isClear = pay?.currency || !name || !atHome || currency === atHome;
    // "Kroner" may be those of several countries.
    return pay && isClear && (currency || !name) ? { ...pay, currency } : undefined;
  };
  /** Whether a guest says the same shortly before or after. */
  const isRepeated = (at: number) =>
    mentions
      .slice(Math.max(0, at - FURTHEST_REPEATED), at + FURTHEST_REPEATED)
      .some(
        (other) =>
          other !== mentions[at] && !sentences[other.place]!.isTeam && isSameValue(mentions[at]!, other),
      );
  const weighed = mentions.map((mention, index): Weighed => {
    const chances = roles[index]!;
    let isOpen: boolean | undefined;
    return {
      ...mention,
      chances,
      hindranceAs: (role) => {
        const paid = inMoney(mention.pay);
        if (paid && !isPayable(paid.from, paid.currency)) return 'size';
        if (mention.time && !isAhead(mention.time)) return 'past';
        if (role === 'start' && APPOINTS.test(sentences[mention.place]!.text)) return 'appointment';
        if (isOfAnother(sentences[mention.place]!.text, mention, isClient)) return 'other';
        isOpen ??= !isSettled(sentences, mention, isRepeated(index));
        if (isOpen) return 'open';
        // "Can you do twenty?" asks for a share.
        if (role === 'fee' && !mention.isSure) return 'share';
        if (ROLES.some((other) => chances[other] > chances[role])) return 'role';
        return chances[role] < LEAST_CHANCES[role] ? 'chance' : undefined;
      },
    };
  });
  return { weighed, inMoney, isRepeated };
}

/** Reads amounts, notice and start in the sentences of a talk, or in those of notes, where `meantBy` may tell more. */
export function readSaidValues(
  sentences: Spoken[],
  isClient: boolean,
  countries: string[] = [],
  meantBy: (mention: Mention) => Meant | undefined = () => undefined,
): SaidValues {
  const { weighed, inMoney, isRepeated } = weighMentions(sentences, isClient, countries);
  const told = (role: Role) =>
    weighed.flatMap((mention): Candidate[] => {
      const hindrance = mention.hindranceAs(role);
      if (hindrance === 'size' || hindrance === 'past') return [];
      const meant = meantBy(mention);
      if (meant) return meant.role === role ? [{ ...mention, chance: meant.chance }] : [];
      return hindrance ? [] : [{ ...mention, chance: mention.chances[role] }];
    });
  const rivals = (role: Role) =>
    weighed.flatMap((mention): Candidate[] => {
      const chance = mention.chances[role];
      const isRival = chance >= LEAST_RIVAL && !meantBy(mention) && mention.hindranceAs(role) === 'chance';
      return isRival ? [{ ...mention, chance }] : [];
    });
  /** Whether the recruiter has then heard something else, which counts where nothing was asked in between. */
  const isHeardOtherwise = (one: Mention) => {
    const asked = sentences.findIndex(({ text }, place) => place > one.place && text.endsWith('?'));
    return weighed.some(
      (other, index) =>
        other.place > one.place &&
        other.place <= one.place + FURTHEST_READ_BACK &&
        (asked < 0 || other.place < asked) &&
        (one.pay
          ? other.pay && isLike(other.pay, one.pay)
          : !one.time!.duration === !other.time?.duration && other.time) &&
        !isSameValue(one, other) &&
        isReadBack(sentences, other) &&
        // What the guest has said as well is another value of theirs.
        !isRepeated(index),
    );
  };
  const settled = (role: Role) => {
    const chosen = choose(told(role), rivals(role));
    return chosen && !isHeardOtherwise(chosen) ? chosen : undefined;
  };
  /** What a client has for the position; undefined where several have their own. The record has room for one. */
  const ofOnePosition = <Found extends Pay | Time>(role: Role, found?: Found): Found | undefined => {
    const isRival = (mention: Weighed) =>
      !meantBy(mention) &&
      mention.hindranceAs(role) !== 'other' &&
      (found && 'from' in found
        ? mention.pay && isLike(mention.pay, found) && mention.chances.fee < LEAST_RIVAL
        : mention.time && mention.chances[role] >= LEAST_RIVAL);
    const isUnclear = isClient && found && areForSeveral(sentences, weighed.filter(isRival), isSameValue);
    return isUnclear ? undefined : found;
  };
  return {
    now: inMoney(settled('now')?.pay),
    wanted: inMoney(settled('wanted')?.pay),
    notice: settled('notice')?.time?.duration?.toLowerCase(),
    // Who is busy until a day is free after it.
    start: ofOnePosition('start', settled('start')?.time)?.text.replace(/^(?:till|until)\b/i, 'after'),
    pays: inMoney(ofOnePosition('pays', joinPays(told('pays'), rivals('pays'), sentences))),
    fee: inMoney(settled('fee')?.pay),
  };
}

/** Sentences of a talk in which values are looked for. */
export const sentencesWithValues = (meeting: TeamTexts): Spoken[] =>
  sentencesOf(meeting).flatMap(({ text, ...others }) =>
    partSpoken(text).map((part) => ({ ...others, text: part })),
  );

/** What was said of pay and dates. A reference's own pay is not the candidate's. */
export const saidValuesOf = (meeting: TeamTexts, isClient: boolean): SaidValues =>
  meeting.isGuestAbsent ? {} : readSaidValues(sentencesWithValues(meeting), isClient, meeting.countries);
