import { format } from 'date-fns/format';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { tellSource } from '../notes/attributions.ts';
import { tellsOf } from '../notes/best-lines.ts';
import { withoutFillers } from '../notes/quote.ts';
import { areUnsorted } from '../notes/unsorted.ts';
import { pickPlaces } from '../picking/pick.ts';
import { isIntent, isPromise } from '../reading/find-promises.ts';
import { isGuestHeard, type TeamTexts } from '../reading/passages.ts';
import {
  bestOnSubjects,
  type Remark,
  readRemarks,
  type Talk,
  type Turn,
  toRemark,
} from '../reading/remarks.ts';
import { sortTalk } from '../sorting/sort-talk.ts';
import {
  bareName,
  isSummary,
  MAIN_SUBJECTS,
  namedSubjects,
  SUBJECTS,
  subjectAt,
} from '../sorting/subjects.ts';
import { findSaidValues, nameValue } from '../values/fill-fields.ts';
import { findNamedLines } from '../values/from-labels.ts';
import { sentencesOnPay } from '../values/from-talk.ts';
import { bestQuotes, SECRET, surelyTells, withoutSentences } from './whole-answers.ts';

export interface DocumentFacts extends TeamTexts {
  hostName: string;
  startTime: string;
  /** Values that people have saved in the linked record, by the labels of their fields. */
  saved?: Record<string, string>;
}

const named = (names: string, tell: (facts: DocumentFacts) => string | undefined) =>
  names.split(',').map((name) => [bareName(name), tell] as const);
/** Somebody's first name, and the others. Nobody writes "Dear Dr", but "Dear Dr Osei" where that is all that is known. */
function namesOf(name = ''): [first: string, last: string] {
  const [first = '', ...others] = name.replace(/^(?:(?:dr|mr|mrs|ms|prof|professor)\b\.? )+/i, '').split(' ');
  return others.length > 0 ? [first, others.join(' ')] : [name, first === name ? '' : first];
}

/** What is known without the talk, by the bare names of what asks for it. */
const FACTS = new Map([
  ...named('name, full name', ({ guestName }) => guestName),
  ...named('first name', ({ guestName }) => namesOf(guestName)[0]),
  ...named('last name', ({ guestName }) => namesOf(guestName)[1]),
  ...named(
    'date, date of the call, date of the conversation, date of the meeting, date of the talk',
    ({ startTime }) => format(startTime, 'd MMMM yyyy'),
  ),
  ...named(
    'company, name of the company',
    ({ contactName = '', contactType }) =>
      (contactType === 'job' ? /, ([^,]+)$/ : /\((.+)\)$/).exec(contactName)?.[1],
  ),
  ...named('name of the position, title of the position, name of the job', ({ contactName, contactType }) =>
    contactType === 'job' ? contactName?.replace(/, [^,]+$/, '') : undefined,
  ),
]);

/** Words for the writer of a document, and for people of whom one is the linked record and the other somebody else. */
const HOST = /\b(?:consultant|interviewer|my|recruiter|sender|your)\b(?:['’]s)?/i;
const OTHERS = { candidate: /\bclients?\b/i, contact: /\bcandidates?\b/i, job: /(?!)/ };

/** What people talk about, as a letter to them names it. */
const TOPICS = [
  [subjectAt('Position'), 'the position'],
  [subjectAt('Requirements'), 'the requirements'],
  [subjectAt('Current job'), 'your current work'],
  [subjectAt('Motivation'), 'what you are looking for'],
  [subjectAt('Salary'), 'the salary'],
] as const;
const LIST = new Intl.ListFormat('en');

const MOTIVATION = subjectAt('Motivation');
const areWishes = (subjects: Set<number>) => subjects.size === 1 && subjects.has(MOTIVATION);
const MOST_WISHES = 3;
/** Beginning of what somebody wants next: "But really I want my own menu." */
const WISH =
  /^(?:\S+ ){0,3}I(?:(?:['’]m| am) looking for|(?:['’]d| would) (?:also |just |really )?(?:like|love|prefer|rather|want)| (?:also |do |just |really )?want)\b/;
/** Worth below which a sentence only goes with others: a joke, say. */
const LEAST_TELLING = 0.3;
/** Chance from which on even a wish is none for a client. */
const SECRET_WISH = 0.55;

const NEXT_STEPS = subjectAt('Next steps');
const ON_START = [subjectAt('Notice period'), subjectAt('Availability')];
const TERMS = [subjectAt('Salary'), ...ON_START];
/** What a document tells as a value or a promise, or not at all. */
const NEVER_QUOTED = [...TERMS, NEXT_STEPS, subjectAt('Our terms')];

/** Greeting of a letter, with what it calls its reader. */
const GREETING =
  /^(?:dear|good \w+|greetings|hello|hey|hi(?:ya)?)\b[^[\n]{0,10}\[([^\]]{0,40}name\b[^\]]{0,40})\]/im;

/** Words that lead to a promise: "Thanks Ada, then I'll …", "What I'll do is I'll …" */
const BEFORE_PROMISE =
  /^(?!(?:i|if|once|we|when)\b)(?:what (?:\S+ ){1,3}is |(?:\S+ ){0,2}\S+, )?(?:then )?(?=(?:I|we)\b)/i;
const MOST_PROMISES = 4;
/** Whether a letter can hold what was told, without what was said before: "I'll send you the address", but not "I'll do that". */
const isUnderstood = (text: string): boolean => sortTalk([{ line: 0, text }])[0]!.tie < 0.6;

/** What the writer of a letter said they would do, in sentences that need no other. */
const tellPromises = ({ sentences, sorted }: Talk, hostName: string): string =>
  sentences
    .flatMap(({ speaker, text }, place) => {
      const { shares, worth, isQuestion } = sorted[place]!;
      const isOnNextSteps = shares[NEXT_STEPS]! > 0.5 && worth[1] > 0.3;
      const isTold = isPromise(text) || (isOnNextSteps && isIntent(text));
      return speaker === hostName && !isQuestion && isTold && isUnderstood(text) ? [text] : [];
    })
    .map((sentence) => withoutFillers(sentence).replace(BEFORE_PROMISE, ''))
    .slice(-MOST_PROMISES)
    .map(capitalizeFirstLetter)
    .join(' ');

/** A time as it goes on with the words before it: "start on [Start date]" needs no other "on". */
function fitTime(time: string, before: string): string {
  const [, word] = /(\p{L}+),? $/u.exec(before) ?? [];
  if (!word) return capitalizeFirstLetter(time);
  const isBegun = /^(?:at|by|from|in|on)$/i.test(word);
  const own = isBegun ? time.replace(/^(?:at|by|from|in|on) /i, '') : time;
  return own.replace(/^(?:after|by|from|in|next|on|the)\b/i, (first) => first.toLowerCase());
}

/** Finds what the brackets of a template ask for, each behind some words. Undefined or empty where nothing fits. */
function readAnswers(template: string, facts: DocumentFacts) {
  const { contactType = 'job', guestName, hostName, isGuestAbsent, saved = {} } = facts;
  const isOfAnother = (prompt: string) => OTHERS[contactType].test(prompt);
  const reader = GREETING.exec(template)?.[1];
  /** Whether the document speaks to the guest. It then holds the host's own words, and quotes the guest only in a list. */
  const isLetter = reader !== undefined && !isOfAnother(reader);

  const talk = readRemarks(facts);
  const { remarks } = talk;
  const ofOthers = remarks.filter(({ isTeam }) => !isTeam);
  const isHeard = isGuestHeard(facts);
  const isOfThird = ({ speaker, isQuestion }: Turn) =>
    !isQuestion && speaker !== guestName && !facts.teamNames.includes(speaker);
  // What a third person adds to an answer would be taken for the guest's words.
  const isOwn = ({ speaker, turns }: Remark) => speaker === guestName && !turns.some(isOfThird);
  // Where nobody is named, only a talk of a known kind is quoted, with whose words they are.
  const isUnknown =
    !isHeard && !ofOthers.some(({ speaker }) => isNamed(speaker)) && !areUnsorted(facts.meetingNotes);
  /** Whether the talk was with whom the document is about, as far as anybody knows. What a reference tells belongs into no profile. */
  const isReference = isGuestAbsent === true && /\breference/i.test(template);
  const isWithGuest = isReference || ((isHeard || isUnknown) && !isGuestAbsent);

  const isClient = contactType === 'contact';
  const values = isWithGuest ? findSaidValues(facts, isClient) : {};
  // Pay stands where pay is asked for.
  const onPay = sentencesOnPay(facts, isClient);
  const toQuotable = (some: Remark[]) =>
    isWithGuest
      ? some
          .filter((remark) => !remark.isTeam && (isUnknown || isReference || isOwn(remark)))
          .flatMap((remark) => withoutSentences(remark, onPay) ?? [])
      : [];
  const quotable = toQuotable(remarks);
  /** Places of the sentences that other brackets have. */
  const quoted = new Set<number>();
  const isFresh = ({ span: [first, last] }: Remark) =>
    ![...quoted].some((place) => first <= place && place <= last);

  /** What the guest said on some subjects, if possible what no other bracket has: as a note of that name would have it. */
  function quote(name: string, subjects: Set<number>, isShort = false): string {
    // What clients tell in between is for the recruiter.
    const places = isClient ? [] : pickPlaces(talk, { name, prompt: '' });
    const isChat = (place: number) =>
      talk.sorted[place]!.worth[0] < LEAST_TELLING && talk.sorted[place]!.secrecy > SECRET;
    const told = places
      .map((own) => own.filter((place) => !isChat(place)))
      .filter(({ length }) => length > 0);
    const picked = toQuotable(told.map((own) => toRemark(talk.sentences, talk.sorted, own)));
    const [found = []] = [picked.filter(isFresh), quotable.filter(isFresh), picked, quotable]
      .map((some) => bestQuotes(some, subjects, isReference))
      .filter(({ length }) => length > 0);
    const quotes = found.slice(0, isShort ? 1 : undefined);
    for (const { remark } of quotes)
      for (let place = remark.span[0]; place <= remark.span[1]; place++) quoted.add(place);
    // Whose words they are is told unless they surely are those of the linked person.
    return [...Map.groupBy(quotes, ({ remark }) => remark.speaker)]
      .flatMap(([speaker, own]) => [
        ...(speaker === guestName ? [] : [tellSource([speaker], facts)]),
        ...own.map(({ words }) => words),
      ])
      .join(' ');
  }

  /** What the guest wants next. What drives them away is for the recruiter, unless a template asks for it. */
  function tellWishes(): string {
    const { sentences, sorted } = talk;
    const isWish = (place: number) => {
      const { shares, worth, isQuestion, tie, secrecy } = sorted[place]!;
      const { speaker, isTeam, text } = sentences[place]!;
      const isTold = isWithGuest && !isTeam && !isQuestion && (isUnknown || speaker === guestName);
      const isClear = shares[MOTIVATION]! > 0.5 && worth[1] > 0.5 && tie < 0.6;
      return isTold && isClear && secrecy < SECRET_WISH && WISH.test(text);
    };
    const wishes = pickPlaces(talk, { name: 'Motivation', prompt: '' }).flat().filter(isWish);
    const told = wishes.slice(0, MOST_WISHES).map((place) => withoutFillers(sentences[place]!.text));
    const source = isUnknown
      ? `${tellSource([...new Set(wishes.map((place) => sentences[place]!.speaker))], facts)} `
      : '';
    return told.length > 0 ? `${source}“${told.join(' ')}”` : '';
  }

  /** Who somebody is or what they need, or in a letter what was talked about. */
  function summarize(): string {
    const main = contactType === 'candidate' && !isGuestAbsent ? [subjectAt('Current job')] : MAIN_SUBJECTS;
    if (!isLetter) return quote(SUBJECTS[main[0]!]!.label, new Set(main), true);
    const isToldOf = (subject: number) => remarks.some((remark) => surelyTells(remark, [subject]));
    const topics = TOPICS.flatMap(([subject, words]) => (isToldOf(subject) ? [words] : []));
    return topics.length > 0 && !isGuestAbsent ? `We spoke about ${LIST.format(topics)}.` : '';
  }

  /** Value that people have saved in the linked record. */
  function findSaved(prompt: string, subjects: Set<number>): string | undefined {
    const name = bareName(prompt);
    // Who was asked for their terms has answered, though it wasn't understood. What was saved may be out of date.
    const terms = new Set(TERMS.filter((subject) => subjects.has(subject)));
    if (bestOnSubjects(remarks, terms, 1).length > 0) return undefined;
    // "My phone number" is the writer's, and what somebody earns today is theirs to tell.
    if (HOST.test(prompt) || name === bareName('current salary')) return undefined;
    // Other documents are about the job that somebody is to get, or to fill.
    if (name === bareName('job title') && (isLetter || contactType !== 'candidate')) return undefined;
    return Object.entries(saved).find(([label]) => bareName(label) === name)?.[1];
  }

  function findOne(prompt: string, before: string, isOfOther: boolean): string | undefined {
    const fact = FACTS.get(bareName(prompt.replace(HOST, '')));
    if (fact && HOST.test(prompt)) return fact({ ...facts, guestName: hostName, contactName: undefined });
    // Letters after a reference check go to the reference, whose name nobody knows.
    if (fact && !isOfOther)
      return fact(isGuestAbsent && isLetter ? { ...facts, guestName: undefined } : facts);
    const typed = findNamedLines(facts, prompt);
    if (typed) return typed;
    if (isSummary(prompt)) return isOfOther ? undefined : summarize();
    const subjects = namedSubjects(prompt);
    const value = isOfOther ? undefined : nameValue(subjects, values);
    if (value) return fitTime(value, before);
    if (isLetter && (isWithGuest || isGuestAbsent) && subjects.has(NEXT_STEPS))
      return tellPromises(talk, hostName);
    const isListed = /: ?$/.test(before);
    const isQuote = !NEVER_QUOTED.some((subject) => subjects.has(subject)) && (isListed || !isLetter);
    // What a client asks for stands under its own name.
    return (
      (isQuote && (areWishes(subjects) ? tellWishes() : quote(prompt, subjects))) ||
      findSaved(prompt, subjects)
    );
  }

  return (prompt: string, before: string): string | undefined => {
    const isOfOther = isOfAnother(prompt);
    const whole = findOne(prompt, before, isOfOther);
    const parts = prompt.split(/\s*(?:,|&|\band\b)\s*/i);
    const areSubjects = parts.length > 1 && parts.every((part) => namedSubjects(part).size > 0);
    if (whole || !areSubjects) return whole;
    // Several subjects are told apart by their names.
    const beforeEach = /: ?$/.exec(before)?.[0] ?? '';
    const answers = parts.map((part) => [part, findOne(part, beforeEach, isOfOther)] as const);
    if (!answers.some(([, answer]) => answer)) return undefined;
    // Who has named a notice period or a start date has said when they can begin.
    const isOnStart = (part: string) => ON_START.some((subject) => namedSubjects(part).has(subject));
    const isStartKnown = answers.some(([part, answer]) => answer && isOnStart(part));
    return answers
      .filter(([part, answer]) => answer || !(isStartKnown && isOnStart(part)))
      .map(([part, answer]) => `${capitalizeFirstLetter(part)}: ${answer || `[${part}]`}`)
      .join('; ');
  };
}

/** Whether as many tags are opened as closed, so that a piece of HTML can give way to words. */
const isWellFormed = (html: string): boolean => html.split(/<(?!\/|br\b)/).length === html.split('</').length;

/** Length of the place before a bracket that tells whether it stands in a list or goes on with a sentence. */
const LONGEST_LABEL_END = 50;

/** Template with its brackets answered. One without an answer stays, for people to see. */
export function fillFromWords(template: string, facts: DocumentFacts): string {
  const find = readAnswers(plainText(template), facts);
  return template.replace(TAG_OR_BRACKET, (place, prompt: string | undefined, at: number) => {
    if (!prompt || !isWellFormed(prompt)) return place;
    const before = template.slice(Math.max(0, at - LONGEST_LABEL_END), at).replace(/<[^<>]*>/g, '');
    // Earlier versions wrote "[Experience, without salary]" into templates.
    const [asked = '', ...left] = plainText(prompt).split(', without ');
    const answer = find(asked, before);
    const isTold = (name: string) => namedSubjects(name).size === 0 || tellsOf(name, answer!);
    if (!answer || left.some(isTold)) return place;
    const goesOn = /[.,:;!?]/.test(template.charAt(at + place.length));
    return escapeHtml(goesOn ? answer.replace(/\.(”?)$/, '$1') : answer);
  });
}
