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
const LEAST: Record<Role, number> = {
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

/** Reads amounts, notice and start in the sentences of a talk, or in those of notes, where `meantBy` may tell more. */
export function readSaidValues(
  sentences: Spoken[],
  isClient: boolean,
  countries: string[] = [],
  meantBy: (mention: Mention) => Meant | undefined = () => undefined,
): SaidValues {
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
  /** Whether an amount may be somebody's pay, in the money that is meant, and a time may be a start. */
  const isPossible = ({ pay, time }: Mention) => {
    const paid = inMoney(pay);
    return (!paid || isPayable(paid.from, paid.currency)) && (!time || isAhead(time));
  };
  const told = (role: Role) =>
    mentions.flatMap((mention, index): Candidate[] => {
      if (!isPossible(mention)) return [];
      const meant = meantBy(mention);
      if (meant) return meant.role === role ? [{ ...mention, chance: meant.chance }] : [];
      if (role === 'start' && APPOINTS.test(sentences[mention.place]!.text)) return [];
      const chance = roles[index]![role];
      const isBest = ROLES.every((other) => roles[index]![other] <= chance);
      // "Can you do twenty?" asks for a share.
      if (role === 'fee' && !mention.isSure) return [];
      return isBest && chance >= LEAST[role] ? [{ ...mention, chance }] : [];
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

/** What was said of pay and dates. */
export function saidValuesOf(meeting: TeamTexts, isClient: boolean): SaidValues {
  // A reference's own pay is not the candidate's.
  if (meeting.isGuestAbsent) return {};
  const sentences = sentencesOf(meeting).flatMap(({ text, ...others }) =>
    partSpoken(text).map((part) => ({ ...others, text: part })),
  );
  return readSaidValues(sentences, isClient, meeting.countries);
}
