import { format } from 'date-fns/format';
import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { TAG_OR_BRACKET } from './brackets.ts';
import { nameValue } from './find-values.ts';
import { escapeHtml, plainText } from './html.ts';
import { findNamedLines } from './named-values.ts';
import type { TeamTexts } from './passages.ts';
import { joinNeighbours } from './quote.ts';
import { bestOnSubjects, type Remark, remarksOf } from './remarks.ts';
import { type SaidValues, saidValuesOf } from './said-values.ts';
import { bareName, namedSubjects, subjectAt } from './sorting/subjects.ts';
import { isNamed } from './speakers.ts';

/** Facts that a document can tell. */
export interface DocumentFacts extends TeamTexts {
  hostName: string;
  startTime: string;
  /** Name of the linked record; a company may follow it in brackets. */
  contactName?: string;
  contactType?: 'candidate' | 'contact' | 'job';
  /** Values that people have saved in the linked record, by the labels of their fields. */
  saved?: Record<string, string>;
}

const MOST_SENTENCES = 3;

/** Short answers to prompts that ask for nothing else. */
const FACTS: [RegExp, (facts: DocumentFacts) => string | undefined][] = [
  [/^(?:my|your|recruiter) name$/, ({ hostName }) => hostName],
  [/^(?:name company|company(?: name)?)$/, ({ contactName }) => contactName?.match(/\((.+)\)$/)?.[1]],
  [/^(?:candidate |client |contact )?first name$/, ({ contactName }) => contactName?.split(' ')[0]],
  [
    /^(?:candidate |client |contact )?(?:full )?name(?: candidate| client| contact)?$/,
    ({ contactName }) => contactName?.replace(/ \(.*/, ''),
  ],
  [/^(?:meeting |call )?date(?: meeting| call)?$/, ({ startTime }) => format(startTime, 'd MMMM yyyy')],
];

/** Names of somebody else than the linked record. */
const NAMES_OF_OTHERS = {
  candidate: /\bclient\b.*\bname\b|\bname client\b/,
  contact: /\bcandidate\b.*\bname\b|\bname candidate\b/,
};

const [NEXT_STEPS, SALARY] = [subjectAt('Next steps'), subjectAt('Salary')];

/** Words of a host who tells what they will do, where speakers are not told apart: a guest says "my" and "send me". */
const BY_HOST =
  /^(?!.*\b(?:my|us|(?:call|give|ring|send|tell) me)\b).*\b(?:him|them|your?|you['’]ll|(?:our|the) (?:client|founder|manager|owner))\b/i;

const isSamePerson = (speaker: string, name: string) => {
  const [words, others] = [speaker, name].map((text) => text.toLowerCase().split(/\s+/).filter(Boolean));
  return words!.length > 0 && words!.every((word) => others!.includes(word));
};

/**
 * What was said by the person who was spoken with: the linked one, or else the only one from outside the team who has a name.
 * Where nobody has one, it may be anybody. Undefined where it was somebody else.
 */
function findRemarksOfGuest({ contactName }: DocumentFacts, remarks: Remark[]): Remark[] | undefined {
  const ofOthers = remarks.filter(({ isTeam }) => !isTeam);
  const names = [...new Set(ofOthers.map(({ speaker }) => speaker).filter(isNamed))];
  if (names.length === 0) return ofOthers;
  const guests = contactName
    ? names.filter((name) => isSamePerson(name, contactName.replace(/ \(.*/, '')))
    : names;
  return guests.length === 1 ? ofOthers.filter(({ speaker }) => speaker === guests[0]) : undefined;
}

/** What the writer of a letter said. Where the team's words aren't told apart, they are known by whom they speak to. */
function findRemarksOfHost(remarks: Remark[]): Remark[] {
  const ofTeam = remarks.filter(({ isTeam }) => isTeam);
  const isMixed = remarks.every(({ isTeam, speaker }) => !isTeam && !isNamed(speaker));
  return isMixed ? remarks.filter(({ text }) => BY_HOST.test(text)) : ofTeam;
}

/** Answers to what a document asks for, from notes, and from what was said by the person who may say it there. */
class Answers {
  readonly #facts: DocumentFacts;
  /** What was said by the person whom the document is about. */
  readonly #ofGuest?: Remark[];
  readonly #values: SaidValues;
  readonly #found = new Map<string, string | undefined>();
  /** Whether the document speaks to the guest. It then holds the host's own words, and doesn't quote the guest. */
  readonly #isLetter: boolean;

  constructor(template: string, facts: DocumentFacts) {
    this.#facts = facts;
    this.#ofGuest = findRemarksOfGuest(facts, remarksOf(facts));
    this.#values = saidValuesOf(facts, facts.contactType === 'contact');
    this.#isLetter =
      /^(?:dear|good (?:morning|afternoon|day|evening)|hello|hey|hi)\b[^[]{0,10}\[[^\]]{0,20}name\b/im.test(
        template,
      );
  }

  /** Answer on a subject. It is looked for once, however many brackets a template has. */
  #onSubject(prompt: string): string | undefined {
    if (!this.#found.has(prompt)) {
      const subjects = namedSubjects(prompt);
      const known = this.#ofGuest && nameValue(subjects, this.#values);
      const quotes = subjects.size === 0 ? undefined : this.#quote(subjects);
      this.#found.set(prompt, findNamedLines(this.#facts, prompt) ?? known ?? quotes ?? this.#saved(prompt));
    }
    return this.#found.get(prompt);
  }

  /** Value that people have saved in the linked record. What somebody earns today is theirs to tell. */
  #saved(prompt: string): string | undefined {
    const name = bareName(prompt);
    if (name === 'current salary') return undefined;
    return Object.entries(this.#facts.saved ?? {}).find(([label]) => bareName(label) === name)?.[1];
  }

  /** What the guest said on a subject, or in a letter what the host said they would do. */
  #quote(subjects: Set<number>): string | undefined {
    // What people earn today is theirs to tell, not for others to read.
    const isTheirs = subjects.has(SALARY);
    if (!this.#ofGuest || isTheirs || this.#isLetter !== subjects.has(NEXT_STEPS)) return undefined;
    const remarks = this.#isLetter ? findRemarksOfHost(remarksOf(this.#facts)) : this.#ofGuest;
    const found = joinNeighbours(bestOnSubjects(remarks, subjects, MOST_SENTENCES));
    const texts = found.map(({ text }) => (this.#isLetter ? text : `“${text}”`));
    return texts.join(' ') || undefined;
  }

  /** Answer to a prompt; undefined where nothing fits. Several subjects are told apart by their names. */
  find(prompt: string): string | undefined {
    const asked = prompt
      .toLowerCase()
      .replace(/\b(?:an?|the|of|their)\b|['’]s\b|[^\p{L}]+/gu, ' ')
      .replace(/ +/g, ' ')
      .trim();
    const { contactType = 'job' } = this.#facts;
    if (contactType !== 'job' && NAMES_OF_OTHERS[contactType].test(asked)) return undefined;
    const fact = FACTS.find(([pattern]) => pattern.test(asked))?.[1];
    if (fact) return fact(this.#facts);
    const whole = this.#onSubject(prompt);
    const parts = prompt.split(/\s*(?:,|&|\band\b)\s*/i);
    if (whole || parts.length === 1) return whole;
    const answers = parts.map((part) => this.#onSubject(part));
    if (!parts.every((part) => namedSubjects(part).size > 0) || !answers.some(Boolean)) return undefined;
    return parts
      .map((part, index) => `${capitalizeFirstLetter(part)}: ${answers[index] ?? `[${part}]`}`)
      .join('; ');
  }
}

/** Whether as many tags of each name are opened as closed, so that a piece of HTML can give way to words. */
function isWellFormed(html: string): boolean {
  const open = new Map<string, number>();
  for (const [, closing, name = ''] of html.matchAll(/<(\/?)(?!(?:br|hr|img)\b)(\w+)/g)) {
    open.set(name, (open.get(name) ?? 0) + (closing ? -1 : 1));
  }
  return [...open.values()].every((count) => count === 0);
}

/** Template with its brackets answered. One without an answer stays, for people to see. */
export function fillFromWords(template: string, facts: DocumentFacts): string {
  const answers = new Answers(plainText(template), facts);
  return template.replace(TAG_OR_BRACKET, (place, prompt: string | undefined, at: number) => {
    if (!prompt || !isWellFormed(prompt)) return place;
    const text = answers.find(plainText(prompt));
    if (text === undefined) return place;
    const goesOn = /[.,:;!?]/.test(template.charAt(at + place.length));
    return escapeHtml(goesOn ? text.replace(/\.(”?)$/, '$1') : text);
  });
}
