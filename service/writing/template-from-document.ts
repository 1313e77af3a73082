import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { askForHtml } from './ask-model.ts';
import { asList, escapeHtml, splitSentences } from './html.ts';
import { JOB_TITLE } from './job-titles.ts';
import type { Models } from './model-server.ts';
import { type Line, textOf } from './read-document.ts';
import { namedSubjects } from './sorting/subjects.ts';
import { TEMPLATE_WORDS } from './write-template.ts';

const MONTH = '(?:January|February|March|April|May|June|July|August|September|October|November|December)';

/** Details that differ from one document to the next, with the prompts that take their places. */
const DETAILS: [pattern: RegExp, prompt: string][] = [
  [/[^\s@]{1,64}@[^\s@]{1,200}\.\w{2,20}/g, 'Email address'],
  [/\bhttps?:\/\/\S+|\bwww\.\S+/g, 'Web address'],
  [
    new RegExp(
      `\\b\\d{1,2}(?:st|nd|rd|th)? ${MONTH}(?: \\d{4})?\\b|\\b${MONTH} \\d{1,2}(?:, \\d{4})?\\b|\\b\\d{4}-\\d\\d-\\d\\d\\b|\\b\\d{1,2}[./]\\d{1,2}[./]\\d{2,4}\\b`,
      'g',
    ),
    'Date',
  ],
  [/[$€£]\s?\d[\d.,]{0,15}[km]?\b|\b\d[\d.,]{0,15}\s?(?:k|USD|EUR|GBP|CHF|dollars|euros)\b/gi, 'Amount'],
  [/(?<!\w)\+?\d[\d ()/-]{7,18}\d\b/g, 'Phone number'],
  [/\b\d{1,3}\+?(?= years?\b)/g, 'Number of years'],
];

const NAME = "\\p{Lu}[\\p{L}'-]+";
const GREETING = new RegExp(`^(?:Dear|Hi|Hello)\\s+(?:(?:Mr|Mrs|Ms|Dr)\\.?\\s+)?(${NAME}(?: ${NAME})?)`, 'u');
const ANY_NAME = new RegExp(`${NAME}(?: ${NAME})*(?<!['’]s)`, 'u');
/** Who has written a document that is no letter. */
const WRITER = new RegExp(`^(?:prepared|presented|recommended|submitted|written) by (${NAME} ${NAME})`, 'iu');
const PERSON = new RegExp(`^${NAME}(?: ${NAME}){1,2}$`, 'u');
/** Titles, which would otherwise pass for names. */
const TITLE =
  /\b(?:profile|summary|report|letter|candidate|update|e?mail|notes|interview|meeting|job|cv|resume|template)\b/i;
const GOODBYE =
  /^(?:kind regards|best regards|regards|sincerely|yours|best|cheers|many thanks|thank you)\b.{0,20}$/i;
/** Limit for looking for names in a line, in characters. */
const LONGEST_LINE = 2000;
const LABEL = /^(\p{L}[^:[\]]{1,30}):\s+\S/u;

const prompt = (text: string) => `[${text.replace(/[[\]]/g, '').trim()}]`;

/** Prompts by the words that they replace. */
type Names = Map<string, string>;

/** Puts prompts in the place of names and other details. Prompts that the text has already stay. */
function replaceDetails(text: string, names: Names): string {
  const wholeNames = [...names]
    .sort(([one], [other]) => other.length - one.length)
    .map(([name, prompt]) => [new RegExp(`(?<!\\p{L})${name}(?!\\p{L})`, 'gu'), prompt] as const);
  return [...wholeNames, ...DETAILS].reduce(
    (changed, [detail, name]) =>
      changed
        .split(/(\[[^[\]]*\])/)
        .map((part) => (part.startsWith('[') ? part : part.replaceAll(detail, prompt(name))))
        .join(''),
    text,
  );
}

/** People whom a text names, except some. */
async function findPeople(lines: Line[], known: Iterable<string>): Promise<string[]> {
  const { default: nlp } = await import('compromise');
  const words = new Set([...known].flatMap((name) => name.split(' ')));
  const texts = lines.map(({ text }) => text).filter((text) => text.length <= LONGEST_LINE);
  const found = texts.flatMap((text): string[] => nlp(text).people().out('array'));
  const names = found.map((name) => ANY_NAME.exec(name)?.[0] ?? '');
  return [...new Set(names)].filter((name) => name && !name.split(' ').some((word) => words.has(word)));
}

/** Prompts for people by their names and the parts of these, however they are written. */
function promptsFor(people: string[], whose: string): Names {
  const names: Names = new Map();
  for (const person of people) {
    const [first = '', ...others] = person.split(' ');
    const parts = [
      [person, others.length > 0 ? 'Name' : 'First name'],
      [first, 'First name'],
      [others.join(' '), 'Last name'],
    ] as const;
    for (const [part, name] of parts) {
      const capitalized = part.toLowerCase().replace(/(?<!\p{L})\p{L}/gu, (letter) => letter.toUpperCase());
      for (const form of [part, part.toUpperCase(), capitalized])
        if (form && !names.has(form)) names.set(form, name + whose);
    }
  }
  return names;
}

/** Words by which people speak to each other. Sentences without them tell facts. */
const SPOKEN = /\b(?:I|me|my|our|us|we|you|your)\b/i;
const OF_SOMEBODY = /\b(?:he|hers?|his|she)\b/i;
/** What a position is called, which the next letter is not about. */
const POSITION = /\b(our|the|your) [^.,;:?!]{2,40}? (?=(?:job|opening|position|role|vacancy)\b)/gi;
/** What is told of somebody behind their name. */
const WHO_THEY_ARE = /(name[^[\]]{0,20}\]), (?:an?|the|who|whose) [^.;:!?]*/gi;
const SUMMARY = prompt('Summary of the candidate');

/** Text about somebody, which keeps what would also be said of others. */
function withoutFacts(text: string, names: Names, isFact: (sentence: string) => boolean): string {
  const kept = splitSentences(text).map((sentence) => {
    const ofAnybody = sentence.replace(POSITION, '$1 ').replace(/\b(?:her|him)(?=[.,;!?]|$)/g, 'them');
    const changed = replaceDetails(ofAnybody, names).replace(WHO_THEY_ARE, '$1');
    // An address alone is no sentence.
    const isAddress = !/\p{L}/u.test(changed.replace(/\[[^[\]]*\]/g, ''));
    return isAddress || !isFact(sentence) ? changed : SUMMARY;
  });
  return kept.filter((sentence, index) => sentence !== kept[index - 1]).join(' ');
}

/** Words with which a letter brings somebody else to its reader. */
const INTRODUCES =
  /\b(?:candidate|introduce|present|recommend|suggest|(?<!your )(?:cv|profile|r[ée]sum[ée]))\b/i;

/** Template from a letter, which keeps its words; only details give way, and all that it tells of somebody else. */
async function fromLetter(lines: Line[], addressee: string): Promise<string[]> {
  const sender = lines[lines.findIndex(({ text }) => GOODBYE.test(text)) + 1]?.text ?? '';
  const others = await findPeople(lines, [addressee, sender]);
  const isAboutOther = others.length > 0 && lines.some(({ text }) => INTRODUCES.test(text));
  const names = promptsFor(isAboutOther ? others : [], ' of the candidate');
  const part = addressee.includes(' ') ? 'Name' : 'First name';
  names.set(addressee, isAboutOther ? `${part} of the client` : part);
  if (PERSON.test(sender)) names.set(sender, 'My name');
  const isNamed = (sentence: string) =>
    others.some((name) => name.split(' ').some((word) => sentence.includes(word)));
  const isFact = (sentence: string) =>
    isAboutOther && !SPOKEN.test(sentence) && (OF_SOMEBODY.test(sentence) || isNamed(sentence));
  return lines.map(({ text, isItem }) => {
    const changed = escapeHtml(
      isAboutOther ? withoutFacts(text, names, isFact) : replaceDetails(text, names),
    );
    return isItem ? asList([changed]) : `<p>${changed}</p>`;
  });
}

/** Whether a heading names somebody's position or place, and not what is to be written there. */
const isFactHeading = (text: string) => /[,|\d]/.test(text) || JOB_TITLE.test(text);

/** Template from any other document, which keeps its headings and labels: they tell what is to be written there. */
async function fromSections(lines: Line[]): Promise<string[]> {
  const isPerson = (text: string) => PERSON.test(text) && !TITLE.test(text);
  const writer = lines.map(({ text }) => WRITER.exec(text)?.[1]).find(Boolean);
  const people = await findPeople(lines, writer ? [writer] : []);
  if (isPerson(lines[0]?.text ?? '')) people.unshift(lines[0]!.text);
  const names = promptsFor(people, '');
  if (writer) names.set(writer, 'My name');
  const nameless = (text: string) =>
    capitalizeFirstLetter(
      people.reduce(
        (all, name) =>
          all.replace(new RegExp(`(?:${name}|${name.split(' ')[0]})(?!\\p{L})`, 'gu'), 'the candidate'),
        text,
      ),
    );
  let heading = '';
  return lines.map(({ text, isHeading, isItem }, index) => {
    if (index === 0 && isPerson(text)) return '<h2>[Name]</h2>';
    if (index === 0 && people.some((name) => text.includes(name)) && !/[.!?]$/.test(text))
      return `<h2>${escapeHtml(replaceDetails(text, names))}</h2>`;
    if ((isHeading && !isFactHeading(text)) || (!isItem && namedSubjects(text).size > 0)) {
      heading = nameless(text);
      return `<h3>${escapeHtml(heading)}</h3>`;
    }
    if (writer && WRITER.test(text)) return `<p>${escapeHtml(replaceDetails(text, names))}</p>`;
    const label = LABEL.exec(text)?.[1];
    if (label && (!isItem || namedSubjects(label).size > 0))
      return `<p>${escapeHtml(`${nameless(label)}: ${prompt(nameless(label))}`)}</p>`;
    if (heading && !text.includes('[')) return `<p>${escapeHtml(prompt(heading))}</p>`;
    const isFact = (sentence: string) => people.length > 0 && !SPOKEN.test(sentence);
    return `<p>${escapeHtml(withoutFacts(text, names, isFact))}</p>`;
  });
}

async function byRules(lines: Line[]): Promise<string> {
  const addressee = lines.map(({ text }) => GREETING.exec(text)?.[1]).find(Boolean);
  const parts = await (addressee ? fromLetter(lines, addressee) : fromSections(lines));
  // All lines under a heading are one text, and one summary tells all.
  const summary = `<p>${SUMMARY}</p>`;
  return parts
    .filter((part, index) => part !== parts[index - 1] && (part !== summary || parts.indexOf(part) === index))
    .join('')
    .replaceAll('</ul><ul>', '');
}

async function byModel(models: Models, lines: Line[]): Promise<string> {
  const task = `You turn a recruiter's document into the template from which others of its kind are written. ${TEMPLATE_WORDS}`;
  return askForHtml(models, task, { document: textOf(lines) });
}

/**
 * Makes a follow-up template (HTML) from a document of its kind. Undefined when nothing in it would change from one
 * meeting to the next.
 */
export async function templateFromDocument(models: Models, lines: Line[]): Promise<string | undefined> {
  const template = models.settings.languageModel ? await byModel(models, lines) : await byRules(lines);
  return /\[[^[\]]+\]/.test(template) ? template : undefined;
}
