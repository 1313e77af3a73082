import { format } from 'date-fns/format';
import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { isNamed } from '../../transcripts/speakers.ts';
import { findTimes } from '../amounts/times.ts';
import { tellSource } from '../notes/attributions.ts';
import { tellsOf } from '../notes/best-lines.ts';
import { withoutFillers } from '../notes/quote.ts';
import { areUnsorted } from '../notes/unsorted.ts';
import { isPromise } from '../reading/find-promises.ts';
import { forbids } from '../reading/forbids.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { bestOnSubjects, type Remark, readRemarks, shareOf } from '../reading/remarks.ts';
import { bareName, isSummary, kinOf, MAIN_SUBJECTS, namedSubjects, subjectAt } from '../sorting/subjects.ts';
import { findSaidValues, nameValue } from '../values/fill-fields.ts';
import { findNamedLines } from '../values/from-labels.ts';
import { type SaidValues, sentencesOnPay } from '../values/from-talk.ts';
import { bestAnswers, speakingFor } from './whole-answers.ts';

export interface DocumentFacts extends TeamTexts {
  hostName: string;
  startTime: string;
  /** Values that people have saved in the linked record, by the labels of their fields. */
  saved?: Record<string, string>;
}

const MOST_SENTENCES = 3;
const LIST = new Intl.ListFormat('en');

/** Parts of a person's name, by the bare names of what asks for them. */
const NAME_PARTS = new Map<string, (name: string) => string | undefined>([
  ['first name', (name) => name.split(' ')[0]],
  ['last name', (name) => name.replace(/^\S+ ?/, '') || undefined],
  ['full name', (name) => name],
  ['name', (name) => name],
]);
/** Words for the writer of a document, and for people of whom one is the linked record and the other somebody else. */
const HOST = /\b(?:consultant|interviewer|my|recruiter|sender|your)\b(?:['’]s)?/i;
const OTHERS = { candidate: /\bclients?\b/i, contact: /\bcandidates?\b/i, job: /(?!)/ };

const dateOf = ({ startTime }: DocumentFacts) => format(startTime, 'd MMMM yyyy');
const companyOf = ({ contactName, contactType }: DocumentFacts) =>
  (contactType === 'job' ? /, ([^,]+)$/ : /\((.+)\)$/).exec(contactName ?? '')?.[1];
const positionOf = ({ contactName, contactType }: DocumentFacts) =>
  contactType === 'job' ? contactName?.replace(/, [^,]+$/, '') : undefined;

const named = (names: string, fact: (facts: DocumentFacts) => string | undefined) =>
  names.split(',').map((name) => [bareName(name), fact] as const);
/** Other facts, by the bare names of what asks for them. */
const FACTS = new Map([
  ...named('date, date of the call, date of the conversation, date of the meeting, date of the talk', dateOf),
  ...named('company, name of the company', companyOf),
  ...named('name of the position, title of the position, name of the job', positionOf),
]);

/** What people talk about, as a letter to them names it. */
const TOPICS = [
  [subjectAt('Position'), 'the position'],
  [subjectAt('Requirements'), 'the requirements'],
  [subjectAt('Current job'), 'your current work'],
  [subjectAt('Career'), 'your career'],
  [subjectAt('Qualifications'), 'your qualifications'],
  [subjectAt('Motivation'), 'what you are looking for'],
  [subjectAt('Salary'), 'the salary'],
  [subjectAt('Availability'), 'the start date'],
  [subjectAt('Place of work'), 'the place of work'],
  [subjectAt('Process'), 'the interviews'],
] as const;

const [NEXT_STEPS, PROCESS] = [subjectAt('Next steps'), subjectAt('Process')];
const [SALARY, OUR_TERMS] = [subjectAt('Salary'), subjectAt('Our terms')];

/** What tells who a candidate is. */
const OF_CANDIDATES = [subjectAt('Current job'), subjectAt('Career')];

const ON_START = new Set([subjectAt('Notice period'), subjectAt('Availability')]);
const isOnStart = (subjects: Set<number>) => [...subjects].some((subject) => ON_START.has(subject));

/** Share of the process with which a sentence on what comes next tells of it. */
const LEAST_ON_PROCESS = 0.3;

/**
 * What was said by the person with whom the meeting is linked, or else by voices that nobody knows; undefined where it was
 * somebody else. Of these voices, only a talk of a known kind is quoted, with whose words they are.
 */
function findRemarksOfGuest(
  { guestName, meetingNotes }: DocumentFacts,
  remarks: Remark[],
): Remark[] | undefined {
  const ofOthers = remarks.filter(({ isTeam }) => !isTeam);
  const own = ofOthers.filter(({ speaker }) => speaker === guestName);
  if (own.length > 0) return own;
  const isOther = ofOthers.some(({ speaker }) => isNamed(speaker));
  return isOther || areUnsorted(meetingNotes) ? undefined : ofOthers;
}

/** Sentences that only somebody understands who knows the ones before: "I'll send it to you." */
const NEEDS_OTHERS = /\b(?:it|one|that|those)\b|\?$/i;
/** Words that lead to a promise: "Thanks Ada, then I'll …" */
const BEFORE_PROMISE = /^(?:(?:\S+ ){0,2}\S+, )?(?:then )?(?=(?:I|we)\b)/i;

/** Greeting of a letter, with what it calls its reader. */
const GREETING =
  /^(?:dear|good \w+|greetings|hello|hey|hi(?:ya)?)\b[^[\n]{0,10}\[([^\]]{0,40}name\b[^\]]{0,40})\]/im;

/** Place of a bracket. */
interface Place {
  /** Whether it stands behind a colon. */
  isListed: boolean;
  /** Word before it in the same sentence. */
  wordBefore?: string;
}

/** Words before a time, of which one is enough: "start on [Start date]". */
const BEFORE_TIME = /^(?:at|from|in|on)\b ?/i;

/** A time as it goes on with the word before it. */
function fitTime(time: string, wordBefore?: string): string {
  if (!wordBefore) return capitalizeFirstLetter(time);
  if (BEFORE_TIME.test(wordBefore)) return time.replace(BEFORE_TIME, '');
  return time.replace(/^(?:after|from|in|next|on|the)\b/i, (word) => word.toLowerCase());
}

/** Answers to what a document asks for, from notes, and from what was said by the person who may say it there. */
class Answers {
  readonly #facts: DocumentFacts;
  readonly #remarks: Remark[];
  /** What was said by the person whom the document is about, or may have been. */
  readonly #ofGuest?: Remark[];
  readonly #values: SaidValues;
  readonly #found = new Map<string, string | undefined>();
  readonly #quoted = new Set<Remark>();
  /** Whether the document speaks to the guest. It then holds the host's own words, and quotes the guest only in a list. */
  readonly #isLetter: boolean;

  constructor(template: string, facts: DocumentFacts) {
    this.#facts = facts;
    // What a reference tells belongs into no profile, in which it would be the candidate's.
    const isQuoted = !facts.isGuestAbsent || /\breference/i.test(template);
    this.#remarks = readRemarks(facts).remarks;
    const isClient = facts.contactType === 'contact';
    // Pay stands where pay is asked for.
    const onPay = sentencesOnPay(facts, isClient);
    const isOnPay = ({ text }: { text: string }) => onPay.some((sentence) => text.includes(sentence));
    const notOnPay = this.#remarks.filter(
      (remark) => !isOnPay(remark) && !(remark.asked && shareOf({ shares: remark.asked }, [SALARY]) >= 0.5),
    );
    this.#ofGuest = isQuoted ? findRemarksOfGuest(facts, notOnPay) : undefined;
    this.#values = findSaidValues(facts, isClient);
    const reader = GREETING.exec(template)?.[1];
    this.#isLetter = reader !== undefined && !this.#isOfAnother(reader);
  }

  /** Whether a prompt asks for somebody else than the linked record. */
  #isOfAnother = (prompt: string) => OTHERS[this.#facts.contactType ?? 'job'].test(prompt);

  /** Answer on a subject. It is looked for once, however many brackets a template has. */
  #onSubject(prompt: string, { isListed, wordBefore }: Place): string | undefined {
    const key = `${isListed} ${prompt}`;
    if (!this.#found.has(key)) {
      const subjects = namedSubjects(prompt);
      const known = this.#ofGuest && nameValue(subjects, this.#values);
      const said = () => (this.#isLetter && this.#sayOfHost(subjects)) || this.#quote(subjects, isListed);
      const found = findNamedLines(this.#facts, prompt) ?? known ?? said() ?? this.#saved(prompt, subjects);
      this.#found.set(key, found);
    }
    const answer = this.#found.get(key);
    const { notice, start } = this.#values;
    return answer && (answer === notice || answer === start) ? fitTime(answer, wordBefore) : answer;
  }

  /** Value that people have saved in the linked record. What somebody earns today is theirs to tell. */
  #saved(prompt: string, subjects: Set<number>): string | undefined {
    // "My phone number" is the writer's.
    if (HOST.test(prompt)) return undefined;
    const name = bareName(prompt);
    // Who was asked for their terms has answered, though it wasn't understood. What was saved may be out of date.
    const terms = new Set([...subjects].filter((subject) => subject === SALARY || ON_START.has(subject)));
    if (bestOnSubjects(this.#remarks, terms, 1).length > 0) return undefined;
    if (name === bareName('current salary')) return undefined;
    // Other documents are about the job that somebody is to get, or to fill.
    const isAboutPerson = this.#facts.contactType === 'candidate' && !this.#isLetter;
    if (name === bareName('job title') && !isAboutPerson) return undefined;
    return Object.entries(this.#facts.saved ?? {}).find(([label]) => bareName(label) === name)?.[1];
  }

  /** What the writer said they would do, or how it goes on. */
  #sayOfHost(subjects: Set<number>): string | undefined {
    if (!this.#ofGuest || !(subjects.has(NEXT_STEPS) || subjects.has(PROCESS))) return undefined;
    const own = this.#remarks.filter(
      ({ speaker, text }) => speaker === this.#facts.hostName && !NEEDS_OTHERS.test(text),
    );
    if (subjects.has(NEXT_STEPS)) {
      const promises = own.filter(({ text }) => isPromise(text));
      const found = bestOnSubjects(promises, subjects, MOST_SENTENCES);
      return found.map(({ text }) => withoutFillers(text.replace(BEFORE_PROMISE, ''))).join(' ');
    }
    // Both are told in one breath: "There'd be a call first, and then you'd see the plant."
    const onProcess = own.filter((remark) => shareOf(remark, [PROCESS]) > LEAST_ON_PROCESS);
    const found = bestOnSubjects(onProcess, new Set([PROCESS, NEXT_STEPS]), MOST_SENTENCES);
    return found.map(({ text }) => withoutFillers(text)).join(' ');
  }

  /** What the guest said on a subject, if possible what isn't quoted yet, or else what tells of it, too. */
  #quote(subjects: Set<number>, isListed: boolean, isShort = false): string | undefined {
    // What people earn today is theirs to tell, not for others to read, and what a client would like to pay an agency is no fee.
    const isTheirs = subjects.has(SALARY) || subjects.has(NEXT_STEPS) || subjects.has(OUR_TERMS);
    if (!this.#ofGuest || isTheirs || (this.#isLetter && !isListed)) return undefined;
    const asksStart = isOnStart(subjects);
    // A time that wasn't understood as theirs may be somebody else's, or half of what was said: "For weeks."
    const ofGuest = speakingFor(this.#ofGuest, subjects).filter(
      ({ text }) => !(asksStart && (/\b(?:weeks|months)\b/i.test(text) || findTimes(text).length > 0)),
    );
    const fresh = ofGuest.filter((remark) => !this.#quoted.has(remark));
    const kin = new Set([...subjects].flatMap((subject) => [subject, ...(kinOf.get(subject) ?? [])]));
    const [answers = []] = [fresh, ofGuest]
      .map((remarks) => bestAnswers(remarks, subjects, kin, isListed))
      .filter((answers) => answers.length > 0);
    const found = isShort ? answers.slice(0, 1).map(([first]) => [first!]) : answers;
    for (const remark of found.flat()) this.#quoted.add(remark);
    return this.#tellAnswers(found) || undefined;
  }

  /** Answers with whose words they are, unless they are surely those of the linked person. */
  #tellAnswers(answers: Remark[][]): string {
    let last = this.#facts.guestName;
    return answers
      .map((answer) => {
        const { speaker } = answer[0]!;
        const source = speaker === last ? '' : `${tellSource([speaker], this.#facts)} `;
        last = speaker;
        return `${source}“${withoutFillers(answer.map(({ text }) => text).join(' '))}”`;
      })
      .join(' ');
  }

  /** Who somebody is or what they need, or in a letter what was talked about. */
  #summarize(): string | undefined {
    const { contactType, isGuestAbsent } = this.#facts;
    const main = contactType === 'candidate' && !isGuestAbsent ? OF_CANDIDATES : MAIN_SUBJECTS;
    if (!this.#isLetter) return this.#quote(new Set(main), false, true);
    const isToldOf = (subject: number) => bestOnSubjects(this.#remarks, new Set([subject]), 1).length > 0;
    const topics = TOPICS.flatMap(([subject, words]) => (isToldOf(subject) ? [words] : []));
    return topics.length > 0 ? `We spoke about ${LIST.format(topics)}.` : undefined;
  }

  #findName(prompt: string): string | undefined {
    const part = NAME_PARTS.get(bareName(prompt.replace(HOST, '')));
    // Letters after a reference check go to the reference, whose name nobody knows.
    const { guestName, hostName, isGuestAbsent } = this.#facts;
    const guest = isGuestAbsent && this.#isLetter ? undefined : guestName;
    const name = HOST.test(prompt) ? hostName : guest;
    return part && name && isNamed(name) && !this.#isOfAnother(prompt) ? part(name) : undefined;
  }

  /** Answer to a prompt; undefined where nothing fits. Several subjects are told apart by their names. */
  find(prompt: string, place: Place): string | undefined {
    const fact = FACTS.get(bareName(prompt));
    if (fact) return fact(this.#facts);
    if (isSummary(prompt)) return this.#isOfAnother(prompt) ? undefined : this.#summarize();
    const whole = this.#findName(prompt) ?? this.#onSubject(prompt, place);
    const parts = prompt.split(/\s*(?:,|&|\band\b)\s*/i);
    if (whole || parts.length === 1) return whole;
    const answers = parts.map((part) => [part, this.#onSubject(part, { isListed: place.isListed })] as const);
    if (!parts.every((part) => namedSubjects(part).size > 0)) return undefined;
    // Who has named a notice period or a start date has said when they can begin.
    const isStartKnown = answers.some(([part, answer]) => answer && isOnStart(namedSubjects(part)));
    if (!answers.some(([, answer]) => answer)) return undefined;
    return answers
      .filter(([part, answer]) => answer || !(isStartKnown && isOnStart(namedSubjects(part))))
      .map(([part, answer]) => `${capitalizeFirstLetter(part)}: ${answer ?? `[${part}]`}`)
      .join('; ');
  }
}

/** Whether as many tags are opened as closed, so that a piece of HTML can give way to words. */
const isWellFormed = (html: string): boolean => html.split(/<(?!\/|br\b)/).length === html.split('</').length;

/** Length of the place before a bracket that tells whether it stands in a list or goes on with a sentence. */
const LONGEST_LABEL_END = 50;

/** Bracket as earlier versions wrote it into templates: "Experience, without salary" */
const WITHOUT = /^(.+?), without (.+)$/;

/** Whether an answer tells nothing of some subjects. Of anything else, such as names, nobody can say so. */
const isFree = (answer: string, left: string): boolean =>
  left.split(', ').every((name) => namedSubjects(name).size > 0 && !tellsOf(name, answer));

/** Template with its brackets answered. One without an answer stays, for people to see. */
export function fillFromWords(template: string, facts: DocumentFacts): string {
  const answers = new Answers(plainText(template), facts);
  return template.replace(TAG_OR_BRACKET, (place, prompt: string | undefined, at: number) => {
    if (!prompt || !isWellFormed(prompt)) return place;
    const before = template.slice(Math.max(0, at - LONGEST_LABEL_END), at);
    const isListed = /: ?(?:<[^<>]*>)*$/.test(before);
    const [, wordBefore] = /([\p{L}\p{N}]+),? (?:<[^<>]*>)*$/u.exec(before) ?? [];
    const wanted = plainText(prompt);
    const [, asked = wanted, left] = WITHOUT.exec(wanted) ?? [];
    const answer = forbids(asked) ? undefined : answers.find(asked, { isListed, wordBefore });
    if (answer === undefined || (left && !isFree(answer, left))) return place;
    const goesOn = /[.,:;!?]/.test(template.charAt(at + place.length));
    return escapeHtml(goesOn ? answer.replace(/\.(”?)$/, '$1') : answer);
  });
}
