import { format } from 'date-fns/format';
import { escapeHtml, plainText } from './html.ts';
import type { TeamTexts } from './passages.ts';
import { findStatements, type Statement, statementsOf, toQuotes } from './quotes.ts';
import { SUBJECTS, type Subject } from './subjects.ts';

/** Facts that a document can tell. */
export interface DocumentFacts extends TeamTexts {
  hostName: string;
  startTime: string;
  /** Name of the linked record; a company may follow it in brackets. */
  contactName?: string;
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

/** Words of a prompt that only tell how the answer should look, or whose it is. */
const FORM =
  /\b(?:(?:one|two|three|four|five|\d+) (?:short )?sentences?|about|an?|candidates?|clients?|for|her|his|in|my|of|on|our|short|summary|the|their|what|your)\b|['’]s\b|[^\p{L}]+/giu;

/** Subject that a prompt asks for, and nothing besides: "agreed salary" is not the salary that somebody wants. */
const subjectOf = (prompt: string): Subject | undefined =>
  SUBJECTS.find(({ named }) => named.test(prompt) && !prompt.replace(named, '').replace(FORM, ''));

const isSamePerson = (speaker: string, name: string) => {
  const [words, others] = [speaker, name].map((text) => text.toLowerCase().split(/\s+/).filter(Boolean));
  return words!.length > 0 && words!.every((word) => others!.includes(word));
};

/** Person who was spoken with: the linked one, or else the only one from outside the team. */
function findGuest({ contactName }: DocumentFacts, statements: Statement[]): string | undefined {
  const speakers = [...new Set(statements.flatMap(({ speaker, isTeam }) => (isTeam ? [] : [speaker])))];
  const guests = contactName
    ? speakers.filter((speaker) => isSamePerson(speaker, contactName.replace(/ \(.*/, '')))
    : speakers;
  return guests.length === 1 ? guests[0] || undefined : undefined;
}

/** Answers to what a document asks for, from what was said on the subject by the person who may say it there. */
class Answers {
  readonly #facts: DocumentFacts;
  readonly #statements: Statement[];
  readonly #guest?: string;
  readonly #found = new Map<Subject, string | undefined>();
  /** Whether the document speaks to the guest. It then holds the host's own words, and doesn't quote the guest. */
  readonly #isLetter: boolean;

  constructor(template: string, facts: DocumentFacts) {
    this.#facts = facts;
    this.#statements = statementsOf(facts);
    this.#guest = findGuest(facts, this.#statements);
    this.#isLetter =
      /^(?:dear|good (?:morning|afternoon|day|evening)|hello|hey|hi)\b[^[]{0,10}\[[^\]]{0,20}name\b/im.test(
        template,
      );
  }

  /** Quotes on a subject. They are looked for once, however many brackets a template has. */
  #onSubject(subject: Subject): string | undefined {
    if (!this.#found.has(subject)) this.#found.set(subject, this.#quote(subject));
    return this.#found.get(subject);
  }

  #quote(subject: Subject): string | undefined {
    const { shared, isMutual } = subject;
    if (!this.#guest || this.#isLetter !== Boolean(isMutual)) return undefined;
    const speaker = this.#isLetter ? this.#facts.hostName : this.#guest;
    const found = findStatements(this.#statements, subject)
      .filter((statement) => statement.speaker === speaker && (!shared || shared.test(statement.text)))
      .slice(0, MOST_SENTENCES);
    if (found.length === 0) return undefined;
    return toQuotes(found)
      .map(({ text }) => (this.#isLetter ? text : `“${text}”`))
      .join(' ');
  }

  /** Answer to a prompt; undefined where nothing fits. Several subjects are told apart by their names. */
  find(prompt: string): string | undefined {
    const asked = prompt
      .toLowerCase()
      .replace(/\b(?:an?|the|of|their)\b|['’]s\b|[^\p{L}]+/gu, ' ')
      .replace(/ +/g, ' ')
      .trim();
    const fact = FACTS.find(([pattern]) => pattern.test(asked))?.[1];
    if (fact) return fact(this.#facts);
    const parts = subjectOf(prompt) ? [prompt] : prompt.split(/\s*(?:,|&|\band\b)\s*/i);
    const subjects = parts.map(subjectOf);
    const answers = subjects.map((subject) => subject && this.#onSubject(subject));
    if (!subjects.every(Boolean) || !answers.some(Boolean)) return undefined;
    if (parts.length === 1) return answers[0];
    return parts
      .map((part, index) => `${subjects[index]!.label}: ${answers[index] ?? `[${part}]`}`)
      .join(' ');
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
  // Brackets within a tag belong to an address or the like, not to the text.
  return template.replace(
    /<[^<>]*>|\[((?:<[^<>]*>|[^[\]<])*)\]/g,
    (place, prompt: string | undefined, at: number) => {
      if (!prompt || !isWellFormed(prompt)) return place;
      const text = answers.find(plainText(prompt));
      if (text === undefined) return place;
      const goesOn = /[.,:;!?]/.test(template.charAt(at + place.length));
      return escapeHtml(goesOn ? text.replace(/\.(”?)$/, '$1') : text);
    },
  );
}
