import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { escapeHtml, splitSentences } from '../../texts/html.ts';
import { type Line, MOST_LINES, textOf } from '../../texts/read-document.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { isGeneral, tellsNothing } from './general-words.ts';
import { findLetter } from './letter-frame.ts';
import { generalTitle, nameLabel, templateFromLetter } from './template-from-letter.ts';
import { TEMPLATE_WORDS } from './write-template.ts';

const NAME = "\\p{Lu}[\\p{L}'-]+";
const ANY_NAME = new RegExp(`${NAME}(?: ${NAME})*(?<!['’]s)`, 'u');
const PERSON = new RegExp(`^${NAME}(?: ${NAME}){1,2}$`, 'u');
/** Who has written a document. */
const WRITER = new RegExp(
  `^((?:[Pp]repared|[Pp]resented|[Rr]ecommended|[Ss]ubmitted|[Ww]ritten) by )${NAME} ${NAME}`,
  'u',
);
/** Titles and companies, which would otherwise pass for names. */
const NO_PERSON =
  /\b(?:agreement|and|candidate|conditions|contract|cv|e?mail|for|gmbh|inc|interview|job|letter|ltd|meeting|notes|of|policy|profile|report|resume|summary|template|terms|the|update)\b/i;
/** Titles of documents about somebody. */
const ABOUT_SOMEBODY =
  /\b(?:candidate|cv|profile|recommendation|reference|r[ée]sum[ée]|submittal|summary)\b/i;
/** Longest line that is looked at, in characters. */
const LONGEST_LINE = 2000;
const LABEL = /^(\p{L}[^:|[\]]{1,30})(?::| \|)\s+\S/u;

const prompt = (text: string) => `[${text}]`;
const SUMMARY = prompt('Summary of the candidate');

/** People whom a text names. */
async function findPeople(lines: Line[]): Promise<string[]> {
  const { default: nlp } = await import('compromise');
  const texts = lines.map(({ text }) => text).filter((text) => text.length <= LONGEST_LINE);
  const found = texts.flatMap((text): string[] => nlp(text).people().out('array'));
  const names = found.map((name) => ANY_NAME.exec(name)?.[0] ?? '');
  return [...new Set(names)].filter((name) => name && !tellsNothing(name.toLowerCase()));
}

/** Least share of a document's lines that must be understood: the headings of a contract alone are no template. */
const LEAST_UNDERSTOOD = 1 / 3;

/**
 * Template from a document that is no letter. Its headings and labels tell what is to be written there, and stay where they
 * name nobody.
 */
async function fromSections(lines: Line[]): Promise<string[]> {
  const people = await findPeople(lines.filter(({ text }) => !WRITER.test(text)));
  const first = lines[0]?.text.slice(0, LONGEST_LINE) ?? '';
  const isPerson = PERSON.test(first) && !NO_PERSON.test(first) && !JOB_TITLE.test(first);
  if (isPerson) people.unshift(first);
  const named = people.map(
    (name) => new RegExp(`(?<!\\p{L})(?:${name}|${name.split(' ')[0]})(?!\\p{L})`, 'giu'),
  );
  const replaceNames = (text: string, words: string) =>
    named.reduce((all, name) => all.replace(name, words), text);
  /** Heading or label, if it would suit the next document, too. */
  const generalHeading = (text: string) => {
    const nameless = capitalizeFirstLetter(replaceNames(text, 'the candidate'));
    const isFine = namedSubjects(nameless).size > 0 || tellsNothing(nameless.toLowerCase());
    return isFine ? nameless : undefined;
  };
  const isAboutSomebody = isPerson || ABOUT_SOMEBODY.test(first);
  let heading: string | undefined = '';
  return lines.map(({ text, isHeading, isItem }, index) => {
    if (text.length > LONGEST_LINE) return '';
    if (index === 0 && isPerson) return '<h2>[Name]</h2>';
    if (index === 0 && !/[.!?]$/.test(text)) {
      const title = JOB_TITLE.test(text)
        ? '[Name of the position]'
        : generalTitle(replaceNames(text, '[Name]'));
      if (title) return `<h2>${escapeHtml(title)}</h2>`;
    }
    // "Programmer, Analytical Engines" stands below another heading, and belongs to what is to be written there.
    const isFact = heading && (/[,|\d]/.test(text) || JOB_TITLE.test(text));
    if ((isHeading && !isFact) || (!isItem && namedSubjects(text).size > 0)) {
      heading = generalHeading(text);
      return heading ? `<h3>${escapeHtml(heading)}</h3>` : '';
    }
    const writer = WRITER.exec(text)?.[1];
    if (writer) return `<p>${escapeHtml(writer)}[My name]</p>`;
    const [, words = ''] = LABEL.exec(text) ?? [];
    const label = words && generalHeading(words);
    if (label && (!isItem || namedSubjects(words).size > 0))
      return `<p>${escapeHtml(`${label}: ${prompt(nameLabel(label))}`)}</p>`;
    if (heading === undefined) return '';
    if (heading && !text.includes('[')) return `<p>${escapeHtml(prompt(heading))}</p>`;
    const sentences = splitSentences(text).map((sentence) => {
      if (isGeneral(sentence)) return sentence;
      return isAboutSomebody ? SUMMARY : '';
    });
    const kept = sentences.filter((sentence, place) => sentence && sentence !== sentences[place - 1]);
    return kept.length > 0 ? `<p>${escapeHtml(kept.join(' '))}</p>` : '';
  });
}

async function byRules(lines: Line[]): Promise<string> {
  if (lines.length > MOST_LINES) return '';
  const letter = findLetter(lines);
  if (letter) return templateFromLetter(letter) ?? '';
  const parts = await fromSections(lines);
  if (parts.filter(Boolean).length < lines.length * LEAST_UNDERSTOOD) return '';
  // All lines under a heading are one text, and one summary tells all.
  const summary = `<p>${SUMMARY}</p>`;
  return parts
    .filter((part, index) => part !== parts[index - 1] && (part !== summary || parts.indexOf(part) === index))
    .join('');
}

async function byModel(models: Models, lines: Line[]): Promise<string> {
  const task = `Turn the recruiter's document in <document> into the template from which others of its kind are written. Keep only what would
be as true in a document for somebody else, sent by somebody else: no name, date, place, amount or fact of anybody in it. A
sentence that tells one becomes a request in square brackets, or is left out. ${TEMPLATE_WORDS}`;
  const document = textOf(lines);
  return askForHtml(models, task, { document }, { length: document.length });
}

/**
 * Makes a follow-up template (HTML) from a document of its kind. Undefined when nothing in it would change from one
 * meeting to the next.
 */
export async function templateFromDocument(models: Models, lines: Line[]): Promise<string | undefined> {
  const isTemplate = (text: string) => /\[[^[\]]+\]/.test(text);
  const plain = async () => [await byRules(lines)].find(isTemplate);
  if (!models.settings.languageModel) return plain();
  try {
    const template = await byModel(models, lines);
    return isTemplate(template) ? template : await plain();
  } catch (error) {
    const template = error instanceof ModelFailure ? await plain() : undefined;
    if (template) return template;
    throw error;
  }
}
