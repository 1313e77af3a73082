import { isNamed } from '../../transcripts/speakers.ts';
import { findMentions, type Mention, perYear } from '../amounts/mentions.ts';
import { findCurrency, isPayable, MISHEARD_MONEY } from '../amounts/name-currency.ts';
import type { Pay } from '../amounts/read-pay.ts';
import { isSameTime, ROLES, type Role } from '../amounts/roles.ts';
import { tellsLastDay } from '../amounts/times.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { partSpoken, type Spoken, spokenSentences } from '../reading/remarks.ts';
import { type Meant, readTyped } from './from-notes.ts';
import { readRoles } from './weigh-mentions.ts';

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

/** How probable a value has to be. A gap costs nothing, a wrong value in a record nearly everything. */
export const LEAST_CHANCE = 0.96;
/** Probability from which a value speaks against one that was told before, though it's too uncertain to be proposed. */
const LEAST_RIVAL = 0.4;

/** Amount or time with the chance that it is a role's value. */
interface Candidate extends Mention {
  chance: number;
}

const isSameValue = ({ pay, time }: Mention, other: Mention) =>
  pay
    ? pay.from === other.pay?.from && pay.period === other.pay.period
    : isSameTime(time!.duration ?? time!.text, other.time?.duration ?? other.time?.text ?? '');

/** The most probable mention, if it is sure. Undefined where another value is as sure, or came later and may have taken its place. */
function choose(told: Candidate[]): Candidate | undefined {
  const best = Math.max(LEAST_CHANCE, ...told.map(({ chance }) => chance));
  const chosen = told.findLast(({ chance }) => chance === best);
  // Of two amounts in a sentence, "eighty five, rent's two thousand a month", either may be it.
  const isOpen = ({ chance, place, pay }: Candidate) =>
    chance >= LEAST_CHANCE || place > chosen!.place || (pay !== undefined && place === chosen!.place);
  return told.some((one) => chosen && isOpen(one) && !isSameValue(one, chosen)) ? undefined : chosen;
}

/** The last range that a client surely pays, or else the most: what is less, others may get. Undefined where it may be more. */
function findPays(told: Candidate[]): Pay | undefined {
  const isSure = ({ chance }: Candidate) => chance >= LEAST_CHANCE;
  const mostOf = ({ pay }: Candidate) => perYear({ ...pay!, from: pay!.to ?? pay!.from });
  const [best] = told.filter(isSure).sort((a, b) => mostOf(b) - mostOf(a));
  if (!best?.pay) return undefined;
  // What is much less may be a bonus.
  const last = told.findLast((one) => isSure(one) && mostOf(one) > mostOf(best) / 2)!;
  const most = mostOf(last.pay!.to ? last : best);
  // More that was told less surely may hold. What is much more and came before is something else.
  const isAlike = (one: Candidate) => one.pay!.period === last.pay!.period && mostOf(one) < most * 2;
  if (told.some((one) => mostOf(one) > most && (one.place >= last.place || isAlike(one)))) return undefined;
  // Another range takes the place of what was told before.
  return last.pay!.to ? last.pay : { ...best.pay, from: best.pay.to ?? best.pay.from, to: undefined };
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

/** Answers by which somebody agrees. “Okay” may only mean that it was heard. */
const AGREES =
  /^\W*(?:(?:ah|oh|well),? )?(?:absolutely|agreed|aye|brilliant|correct|deal|definitely|done|exactly|excellent|fine|good|grand|great|happy|i (?:can|could)|i would(?=[.,!]|$)|i['’](?:d|ll) (?:be there|take)|ideal(?:ly)?|it (?:is|does)|lovely|no problem|of course|perfect|sounds|spot on|suits|sure|that (?:works|would)|that['’](?:d|s|ll)|works|yeah|yep|yes|yup)\b|\b(?:suits me|works for me|i can (?:do|make)|(?:fine|good|great|perfect) (?:for|with|by) me)\b/i;

/** Answers by which somebody says that it is as the other one has summed it up. */
const CONFIRMS =
  /^\W*(?:(?:aye|yeah|yep|yes),? )?(?:correct|exactly|precisely|spot on|that['’]s (?:correct|it|right))\b/i;

/** Furthest sentence that still replies to a proposal. */
const FURTHEST_REPLY = 12;

/** Whether something holds that was only asked, or summed up: it does once the guest agrees. What recruiters reckon themselves is no value of others. */
function isAgreed(sentences: Spoken[], { place, correctedAt = place }: Mention): boolean {
  const { text, isTeam, line } = sentences[correctedAt]!;
  const isAsked = text.endsWith('?');
  if (!isAsked && !isTeam) return true;
  const next = sentences.slice(correctedAt + 1, correctedAt + 1 + FURTHEST_REPLY);
  const reply = isTeam ? next.find((other) => other.line !== line && !other.isTeam) : next[0];
  return reply !== undefined && (isAsked ? AGREES : CONFIRMS).test(reply.text);
}

/** Amount or time of a talk, with how probable it is for each role to have it as its value. */
interface Weighed extends Mention {
  chances: Record<Role, number>;
  /** Whether it was told, or proposed and agreed to. */
  isHeld: () => boolean;
}

/** Chances of an amount that is too large or too small to be anybody's pay. */
const NONE = { now: 0, wanted: 0, notice: 0, start: 0, pays: 0 };
/** How many amounts and times on either side of one may repeat it. */
const FURTHEST_REPEATED = 20;

/** Weighs all amounts and times in some sentences. `inMoney` gives pay its currency, as far as that is clear. */
export function weighMentions(sentences: Spoken[], isClient: boolean, countries: string[] = []) {
  const mentions = findMentions(
    sentences.map(({ text }) => text),
    countries,
  );
  const roles = readRoles(sentences, mentions, isClient);
  // Of a currency that was misheard, only pay tells: "five thousand burns a month" may be invoices.
  const isTold = (name: string | undefined, { now, wanted }: Record<Role, number>) =>
    name !== MISHEARD_MONEY || now + wanted > 0.5;
  const later = mentions
    .map(({ pay }, index) => (isTold(pay?.currency, roles[index]!) ? pay?.currency : undefined))
    .find(Boolean);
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
  const weighed = mentions.map((mention, index): Weighed => {
    const paid = inMoney(mention.pay);
    const isPaid = !paid || isPayable(perYear(paid), paid.currency);
    const { fee, ...others } = roles[index]!;
    return {
      ...mention,
      // "Can you do twenty?" asks for a share, and not for a fee of as much.
      chances: { ...(isPaid ? others : NONE), fee: mention.isSure ? fee : 0 },
      isHeld: () => isRepeated(index) || isAgreed(sentences, mention),
    };
  });
  return { weighed, inMoney };
}

const UNTIL = /^(?:till|until)\b/i;

/** Reads amounts, notice and start in the sentences of a talk, or in those of notes, where `meantBy` tells what they are. */
export function readSaidValues(
  sentences: Spoken[],
  isClient: boolean,
  countries: string[] = [],
  meantBy?: (mention: Mention) => Meant | undefined,
): SaidValues {
  const { weighed, inMoney } = weighMentions(sentences, isClient, countries);
  const told = (role: Role) => {
    const all = weighed.flatMap((mention): Candidate[] => {
      const meant = meantBy?.(mention);
      const own = meant ? (meant.role === role ? meant.chance : 0) : mention.chances[role];
      if (own < LEAST_RIVAL || !mention.isHeld()) return [];
      const same = meant ? [] : weighed.filter((other) => isSameValue(mention, other));
      // What is something else where it's named again isn't sure to be either, and what is told twice is surer.
      const isElse = same.some(({ chances }) => ROLES.some((name) => name !== role && chances[name] > 0.5));
      const doubt = same.reduce((rest, { chances }) => rest * (1 - chances[role]), 1);
      return [{ ...mention, chance: isElse ? LEAST_RIVAL : Math.max(own, 1 - doubt) }];
    });
    // "45k, wants 50k": what notes name is meant, whatever else may be.
    const named = meantBy ? all.filter(({ chance }) => chance === 1) : [];
    return named.length > 0 ? named : all;
  };
  const start = choose(told('start'))?.time?.text;
  return {
    now: inMoney(choose(told('now'))?.pay),
    wanted: inMoney(choose(told('wanted'))?.pay),
    notice: wholeNotice(choose(told('notice')), weighed, sentences),
    // Who is busy until a day is free after it. A client's job ends then.
    start: isClient && start && UNTIL.test(start) ? undefined : start?.replace(UNTIL, 'after'),
    pays: inMoney(findPays(told('pays'))),
    fee: inMoney(choose(told('fee'))?.pay),
  };
}

/**
 * Sentences of a talk in which values are looked for. What a voice with another's name says is none of a candidate's. Of voices without
 * a name, nobody knows on which side they are, unless somebody has one: beside the guest they are others, and beside a member
 * of the team the guest.
 */
export function sentencesWithValues(meeting: TeamTexts, isClient: boolean): Spoken[] {
  const sentences = spokenSentences(meeting).flatMap(({ text, ...others }) =>
    partSpoken(text).map((part) => ({ ...others, text: part })),
  );
  const { guestName } = meeting;
  const isGuestNamed = sentences.some(({ isTeam, speaker }) => !isTeam && isNamed(speaker));
  const isTeamNamed = sentences.some(({ isTeam }) => isTeam);
  return sentences.map((sentence) => {
    const { isTeam, speaker } = sentence;
    if (isTeam || speaker === '') return sentence;
    if (isNamed(speaker) ? !isClient && guestName && speaker !== guestName : isGuestNamed)
      return { ...sentence, isTeam: true };
    return isNamed(speaker) || isTeamNamed ? sentence : { ...sentence, speaker: '' };
  });
}

/** How many times what somebody earns their wish is, or is of it, at most. What is further apart was misheard. */
const MOST_APART = 3;

/** What was said of pay and dates. A reference's own pay is not the candidate's. */
export function saidValuesOf(meeting: TeamTexts, isClient: boolean): SaidValues {
  if (meeting.isGuestAbsent) return {};
  const said = readSaidValues(sentencesWithValues(meeting, isClient), isClient, meeting.countries);
  const { now, wanted, ...others } = said;
  const times = now && wanted && now.currency === wanted.currency ? perYear(wanted) / perYear(now) : 1;
  return Math.max(times, 1 / times) > MOST_APART ? others : said;
}

/** Sentences that tell what somebody earns or wants, by the words beside it, or by what was asked. */
export function sentencesOnPay(meeting: TeamTexts, isClient: boolean): string[] {
  const sentences = sentencesWithValues(meeting, isClient);
  const { weighed } = weighMentions(sentences, isClient, meeting.countries);
  return weighed.flatMap((mention) => {
    const { text } = sentences[mention.place]!;
    const { now, wanted, pays } = mention.chances;
    const isNamed = readTyped(mention, text, 'Pay', false)?.role === 'now';
    return mention.pay && (isNamed || now + wanted + pays > 0.5) ? [text] : [];
  });
}
