import { isNamed } from '../../transcripts/speakers.ts';
import type { Pay } from '../amounts/amounts.ts';
import { findMentions, type Mention, perYear } from '../amounts/mentions.ts';
import { findCurrency, isPayable } from '../amounts/name-currency.ts';
import { type Time, tellsLastDay } from '../amounts/times.ts';
import { isSameTime, ROLES, type Role } from '../amounts/values.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { sentencesOf } from '../reading/remarks.ts';
import { partSpoken, type Spoken } from '../reading/talk-sentences.ts';
import { readRoles } from './read-values.ts';
import type { Meant } from './typed-values.ts';
import { isOfAnother, isSettled } from './whose-value.ts';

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

/** How probable a value has to be. What somebody wants is told in the same words as what they are offered. */
export const LEAST_CHANCES: Record<Role, number> = {
  now: 0.7,
  wanted: 0.8,
  notice: 0.7,
  start: 0.75,
  pays: 0.7,
  fee: 0.7,
};
/** Probability from which a value speaks against another one, though it's too uncertain to be proposed. */
const LEAST_RIVAL = 0.3;
/** How many amounts and times on either side of one may repeat it. */
const FURTHEST_REPEATED = 20;

/** Whether a time lies ahead. */
function isAhead({ text }: Time): boolean {
  const year = /\b\d{4}\b/.exec(text)?.[0];
  return !year || Number(year) >= new Date().getFullYear();
}

/** Question for the day on which people meet, and not for the one on which somebody begins. */
const OF_MEETING =
  /^(?!.*\b(?:begin|start)).*\b(?:assessment|call|chat|interview|look|meet|pop|ring|see|speak|talk|trial|visit)\b.*\?$/i;
/** How many sentences before an answer such a question may stand. */
const FURTHEST_QUESTION = 2;

interface Candidate extends Mention {
  chance: number;
}

const isSameValue = ({ pay, time }: Mention, other: Mention) =>
  pay
    ? pay.from === other.pay?.from && pay.period === other.pay.period
    : isSameTime(time!.duration ?? time!.text, other.time?.duration ?? other.time?.text ?? '');

/** The most probable mention. Undefined where another value came later and may have taken its place. */
function choose(told: Candidate[], rivals: Candidate[]): Candidate | undefined {
  const best = Math.max(...told.map(({ chance }) => chance));
  const chosen = told.findLast(({ chance }) => chance === best);
  const isReplaced = [...told, ...rivals].some(
    (one) => chosen && one.place > chosen.place && !isSameValue(one, chosen),
  );
  return isReplaced ? undefined : chosen;
}

/** Words that tell of an end of a range: "From forty five, and up to fifty two for the right person." */
const OF_ENDS =
  /\b(?:at (?:least|most)|between|cap|ceiling|could do|depending|experienced?|from|go (?:as high|to|up)|good|if (?:he|she|they|you)|junior|limit|max\w*|min(?:imum)?|right (?:candidate|person)|senior|start(?:ing|s)?|stretch|top|up to)\b/i;

/** All that a client would pay, from one end to the other. Undefined where that's unclear, or paid for several positions. */
function joinPays(told: Candidate[], rivals: Candidate[], sentences: Spoken[]): Pay | undefined {
  const chosen = choose(told, []);
  const last = chosen?.pay;
  if (!chosen || !last) return undefined;
  // Who names both ends at last has settled them.
  const isLast = [...told, ...rivals].every(({ pay, place }) => pay === last || place <= chosen.place);
  if (last.to && isLast) return last;
  /** Whether a position could be paid either. */
  const isAlike = ({ pay }: Mention) =>
    pay !== undefined && pay.period === last.period && pay.from > last.from / 2 && pay.from < last.from * 2;
  const own = told.filter(isAlike);
  const from = Math.min(...own.map(({ pay }) => pay!.from));
  const to = Math.max(...own.map(({ pay }) => pay!.to ?? pay!.from));
  const isWithin = (least: number, most: number) => (one: Candidate) =>
    one.pay!.from >= least && (one.pay!.to ?? one.pay!.from) <= most;
  const isJoined = own.some(({ place }) => OF_ENDS.test(sentences[place]!.text));
  const isOne = own.every(isWithin(last.from, last.to ?? last.from));
  if (!(isOne || isJoined) || !rivals.filter(isAlike).every(isWithin(from, to))) return undefined;
  return { ...last, from, to: to > from ? to : undefined };
}

/** How many sentences after a notice may still tell to which day it runs. */
const FURTHEST_LAST_DAY = 2;

/**
 * A notice with the day to which it runs, which may add months to it: "six weeks to the end of the quarter". Undefined where
 * that is told apart from it, or in several ways.
 */
function wholeNotice(notice: Candidate | undefined, mentions: Mention[], sentences: Spoken[]) {
  const duration = notice?.time?.duration;
  if (!notice || !duration) return undefined;
  const same = mentions.filter((one) => one.time?.duration && isSameValue(one, notice));
  const [runsTo, ...others] = new Set(same.flatMap(({ time }) => time!.runsTo ?? []));
  const isTold = same.some(({ place, correctedAt = place }) =>
    sentences.slice(correctedAt, correctedAt + 1 + FURTHEST_LAST_DAY).some(({ text }) => tellsLastDay(text)),
  );
  if (others.length > 0 || (isTold && !runsTo)) return undefined;
  // Recognisers write "a weeks notice".
  return `${duration.toLowerCase().replace(/^(an? \w+)s$/, '$1')}${runsTo ?? ''}`;
}

/** What keeps an amount or a time from being a role's value. */
export type Hindrance = 'role' | 'chance' | 'size' | 'past' | 'appointment' | 'other' | 'open';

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
  const roles = readRoles(sentences, mentions, isClient);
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
    mentions.slice(Math.max(0, at - FURTHEST_REPEATED), at + FURTHEST_REPEATED).some((other) => {
      const { isTeam, speaker } = sentences[other.place]!;
      return other !== mentions[at] && !isTeam && speaker !== '' && isSameValue(mentions[at]!, other);
    });
  const isAppointment = ({ place }: Mention) =>
    sentences
      .slice(Math.max(0, place - FURTHEST_QUESTION), place + 1)
      .some(({ text }) => OF_MEETING.test(text));
  const weighed = mentions.map((mention, index): Weighed => {
    const chances = roles[index]!;
    let isOpen: boolean | undefined;
    return {
      ...mention,
      chances,
      hindranceAs: (role) => {
        const paid = inMoney(mention.pay);
        // "Can you do twenty?" asks for a share, and not for a fee of as much.
        if (paid && !(role === 'fee' ? mention.isSure : isPayable(perYear(paid), paid.currency)))
          return 'size';
        if (mention.time && !isAhead(mention.time)) return 'past';
        if (role === 'start' && isAppointment(mention)) return 'appointment';
        if (!isClient && isOfAnother(sentences[mention.place]!.text, mention)) return 'other';
        isOpen ??= !isRepeated(index) && !isSettled(sentences, mention, isClient);
        if (isOpen) return 'open';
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
  const rivals = (role: Role) =>
    weighed.flatMap((mention): Candidate[] => {
      const chance = mention.chances[role];
      const isRival = chance >= LEAST_RIVAL && !meantBy(mention) && mention.hindranceAs(role) === 'chance';
      return isRival ? [{ ...mention, chance }] : [];
    });
  const settled = (role: Role) => choose(told(role), rivals(role));
  return {
    now: inMoney(settled('now')?.pay),
    wanted: inMoney(settled('wanted')?.pay),
    notice: wholeNotice(settled('notice'), weighed, sentences),
    // Who is busy until a day is free after it.
    start: settled('start')?.time?.text.replace(/^(?:till|until)\b/i, 'after'),
    pays: inMoney(joinPays(told('pays'), rivals('pays'), sentences)),
    fee: inMoney(settled('fee')?.pay),
  };
}

/**
 * Sentences of a talk in which values are looked for. What others say beside a candidate is none of theirs. Of voices without
 * a name, nobody knows on which side they are, unless somebody has one: beside the guest they are others, and beside a member
 * of the team the guest.
 */
export function sentencesWithValues(meeting: TeamTexts, isClient: boolean): Spoken[] {
  const sentences = sentencesOf(meeting).flatMap(({ text, ...others }) =>
    partSpoken(text).map((part) => ({ ...others, text: part })),
  );
  const isCandidateNamed = !isClient && sentences.some(({ speaker }) => speaker === meeting.guestName);
  const isGuestNamed = sentences.some(({ isTeam, speaker }) => !isTeam && isNamed(speaker));
  const isTeamNamed = sentences.some(({ isTeam }) => isTeam);
  return sentences.map((sentence) => {
    const { isTeam, speaker } = sentence;
    if (isTeam || speaker === '') return sentence;
    if (isNamed(speaker) ? isCandidateNamed && speaker !== meeting.guestName : isGuestNamed)
      return { ...sentence, isTeam: true };
    return isNamed(speaker) || isTeamNamed ? sentence : { ...sentence, speaker: '' };
  });
}

/** What was said of pay and dates. A reference's own pay is not the candidate's. */
export const saidValuesOf = (meeting: TeamTexts, isClient: boolean): SaidValues =>
  meeting.isGuestAbsent
    ? {}
    : readSaidValues(sentencesWithValues(meeting, isClient), isClient, meeting.countries);
