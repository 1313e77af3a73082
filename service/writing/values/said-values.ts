import type { Pay } from '../amounts/amounts.ts';
import { findMentions, type Mention } from '../amounts/mentions.ts';
import { findCurrency, isPayable } from '../amounts/name-currency.ts';
import type { Time } from '../amounts/times.ts';
import { ROLES, type Role } from '../amounts/values.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { sentencesOf } from '../reading/remarks.ts';
import { partSpoken, type Spoken } from '../reading/talk-sentences.ts';
import { readRoles, readValueWeights } from './read-values.ts';
import type { Meant } from './typed-values.ts';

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

/** The mention that counts: the last of those that are about as probable as the best. */
function choose(candidates: Candidate[]): Candidate | undefined {
  const best = Math.max(...candidates.map(({ chance }) => chance));
  return candidates.findLast(({ chance }) => chance >= best * CORRECTS);
}

/** All that a client would pay, from one end to the other. */
function joinPays(candidates: Candidate[]): Pay | undefined {
  const last = choose(candidates)?.pay;
  if (!last) return undefined;
  const isAlike = (pay: Pay) =>
    pay.period === last.period && pay.from > last.from / 2 && pay.from < last.from * 2;
  const pays = candidates.flatMap(({ pay }) => (pay && isAlike(pay) ? [pay] : []));
  const from = Math.min(...pays.map((pay) => pay.from));
  const to = Math.max(...pays.map((pay) => pay.to ?? pay.from));
  return { ...last, from, to: to > from ? to : undefined };
}

/** What keeps an amount or a time from being a role's value. */
export type Hindrance = 'role' | 'chance' | 'size' | 'past' | 'appointment' | 'share';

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
  const weighed = mentions.map((mention, index): Weighed => {
    const chances = roles[index]!;
    return {
      ...mention,
      chances,
      hindranceAs: (role) => {
        const paid = inMoney(mention.pay);
        if (paid && !isPayable(paid.from, paid.currency)) return 'size';
        if (mention.time && !isAhead(mention.time)) return 'past';
        if (role === 'start' && APPOINTS.test(sentences[mention.place]!.text)) return 'appointment';
        // "Can you do twenty?" asks for a share.
        if (role === 'fee' && !mention.isSure) return 'share';
        if (ROLES.some((other) => chances[other] > chances[role])) return 'role';
        return chances[role] < LEAST_CHANCES[role] ? 'chance' : undefined;
      },
    };
  });
  return { weighed, inMoney };
}

/** Reads amounts, notice and start in the sentences of a talk, or in those of notes, where `meantBy` may tell more. */
export function readSaidValues(
  sentences: Spoken[],
  isClient: boolean,
  countries: string[] = [],
  meantBy: (mention: Mention) => Meant | undefined = () => undefined,
): SaidValues {
  const { weighed, inMoney } = weighMentions(sentences, isClient, countries);
  const told = (role: Role) =>
    weighed.flatMap((mention): Candidate[] => {
      const hindrance = mention.hindranceAs(role);
      if (hindrance === 'size' || hindrance === 'past') return [];
      const meant = meantBy(mention);
      if (meant) return meant.role === role ? [{ ...mention, chance: meant.chance }] : [];
      return hindrance ? [] : [{ ...mention, chance: mention.chances[role] }];
    });
  return {
    now: inMoney(choose(told('now'))?.pay),
    wanted: inMoney(choose(told('wanted'))?.pay),
    notice: choose(told('notice'))?.time?.duration?.toLowerCase(),
    // Who is busy until a day is free after it.
    start: choose(told('start'))?.time?.text.replace(/^(?:till|until)\b/i, 'after'),
    pays: inMoney(joinPays(told('pays'))),
    fee: inMoney(choose(told('fee'))?.pay),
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
