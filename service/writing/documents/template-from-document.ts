import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { askForHtml } from '../../models/ask-model.ts';
import { ModelFailure, type Models } from '../../models/model-server.ts';
import { escapeHtml } from '../../texts/html.ts';
import { type Line, MOST_LINES, textOf } from '../../texts/read-document.ts';
import { JOB_TITLE } from '../reading/job-titles.ts';
import { namedSubjects } from '../sorting/subjects.ts';
import { tellsNothing } from './general-words.ts';
import { findLetter } from './letter-frame.ts';
import { generalTitle, nameLabel, templateFromLetter } from './template-from-letter.ts';
import { TEMPLATE_WORDS } from './write-template.ts';

/** Name of the person whom a document is about, by itself or behind words for it. */
const PERSON =
  /^(.{0,40}\b(?:[Cc]andidate|[Ff]or|[Nn]ame|[Pp]rofile|[Ss]ummary)(?::| \|)? )?(\p{Lu}[\p{L}'-]+(?: \p{Lu}[\p{L}'-]+){1,2})$/u;
/** Titles that would otherwise pass for names. */
const NO_PERSON =
  /\b(?:agreement|candidate|contract|cv|interview|job|letter|meeting|notes|policy|profile|report|submittal|summary|template|terms)\b/i;
/** Who has written a document. */
const WRITER = /^((?:prepared|presented|recommended|submitted|written) by )\p{Lu}/iu;
/** Titles of documents about somebody. */
const ABOUT_SOMEBODY =
  /\b(?:candidate|cv|profile|recommendation|reference|r[ée]sum[ée]|submittal|summary)\b/i;
/** Longest line that is looked at, in characters. */
const LONGEST_LINE = 2000;
/** Number of lines at the top in which a document names its person. */
const TOP = 5;
const LABEL = /^(\p{L}[^:|[\]]{1,30})(?::| \|)\s+\S/u;

const prompt = (text: string) => `[${text}]`;
const SUMMARY = prompt('Summary of the candidate');

/** Person whom a document names at its top. */
const findPerson = (lines: Line[]): string | undefined =>
  lines.slice(0, TOP).flatMap(({ text }, index) => {
    const [, words, name = ''] = PERSON.exec(text) ?? [];
    const isBelowTitle = index === 1 && ABOUT_SOMEBODY.test(lines[0]!.text);
    const isOther = JOB_TITLE.test(name) || NO_PERSON.test(name) || namedSubjects(name).size > 0;
    return name && !isOther && (index === 0 || words || isBelowTitle) ? [name] : [];
  })[0];

/** Least share of a document's lines that must be understood: the headings of a contract alone are no template. */
const LEAST_UNDERSTOOD = 1 / 3;

/**
 * Template from a document that is no letter. Its headings and labels tell what is to be written there, and stay where they
 * name nobody.
 */
function fromSections(lines: Line[]): string[] {
  const [title = ''] = lines.map(({ text }) => text);
  const person = findPerson(lines);
  const named = person && new RegExp(`(?<!\\p{L})(?:${person}|${person.split(' ')[0]})(?!\\p{L})`, 'giu');
  const replaceName = (text: string, words: string) => (named ? text.replace(named, words) : text);
  /** Heading or label, if it would suit the next document, too. */
  const generalHeading = (text: string) => {
    const nameless = capitalizeFirstLetter(replaceName(text, 'the candidate'));
    const others = nameless.split(' ').filter((word) => namedSubjects(word).size === 0);
    return [nameless, others.join(' ')].some((words) => tellsNothing(words.toLowerCase()))
      ? nameless
      : undefined;
  };
  let heading: string | undefined = '';
  return lines.map(({ text, isHeading, isItem }, index) => {
    if (text.length > LONGEST_LINE) return '';
    if (index === 0 && !/[.!?]$/.test(text)) {
      const general = generalTitle(replaceName(text, '[Name]'));
      if (general) return `<h2>${escapeHtml(general)}</h2>`;
    }
    // "Programmer, Analytical Engines" stands below another heading, and belongs to what is to be written there.
    const isFact = heading && /[,|\d]/.test(text);
    if ((isHeading && !isFact) || (!isItem && namedSubjects(text).size > 0)) {
      heading = generalHeading(text);
      return heading ? `<h3>${escapeHtml(heading)}</h3>` : '';
    }
    const [, writer] = WRITER.exec(text) ?? [];
    if (writer) return `<p>${writer}[My name]</p>`;
    const [, words = ''] = LABEL.exec(text) ?? [];
    const label = words && generalHeading(words);
    if (label && !isItem) return `<p>${escapeHtml(`${label}: ${prompt(nameLabel(label))}`)}</p>`;
    // What people have put in brackets themselves is meant to be filled.
    const asked = text.match(/\[[^[\]]+\]/g)?.join(' ') ?? (heading && prompt(heading));
    if (asked) return `<p>${escapeHtml(asked)}</p>`;
    return heading === '' && (person === title || ABOUT_SOMEBODY.test(title)) ? `<p>${SUMMARY}</p>` : '';
  });
}

function byRules(lines: Line[]): string {
  if (lines.length > MOST_LINES) return '';
  const letter = findLetter(lines);
  if (letter) return templateFromLetter(letter) ?? '';
  const parts = fromSections(lines);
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
  const plain = () => [byRules(lines)].find(isTemplate);
  if (!models.settings.languageModel) return plain();
  try {
    const template = await byModel(models, lines);
    return isTemplate(template) ? template : plain();
  } catch (error) {
    const template = error instanceof ModelFailure ? plain() : undefined;
    if (template) return template;
    throw error;
  }
}
