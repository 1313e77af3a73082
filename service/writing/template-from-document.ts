import { askForHtml } from './ask-model.ts';
import { asList, escapeHtml } from './html.ts';
import type { Models } from './model-server.ts';
import { type Line, textOf } from './read-document.ts';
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
const PERSON = new RegExp(`^${NAME}(?: ${NAME}){1,2}$`, 'u');
/** Titles, which would otherwise pass for names. */
const TITLE =
  /\b(?:profile|summary|report|letter|candidate|update|e?mail|notes|interview|meeting|job|cv|resume|template)\b/i;
const GOODBYE =
  /^(?:kind regards|best regards|regards|sincerely|yours|best|cheers|many thanks|thank you)\b.{0,20}$/i;
const LABEL = /^(\p{L}[^:[\]]{1,30}):\s+\S/u;

const prompt = (text: string) => `[${text.replace(/[[\]]/g, '').trim()}]`;

/** Puts prompts in the place of details. Prompts that the text has already stay. */
function replaceDetails(text: string, names: Map<string, string>): string {
  const wholeNames = [...names].map(
    ([name, prompt]) => [new RegExp(`(?<!\\p{L})${name}(?!\\p{L})`, 'gu'), prompt] as const,
  );
  return [...DETAILS, ...wholeNames].reduce(
    (changed, [detail, name]) =>
      changed
        .split(/(\[[^[\]]*\])/)
        .map((part) => (part.startsWith('[') ? part : part.replaceAll(detail, prompt(name))))
        .join(''),
    text,
  );
}

/** Template from a letter, which keeps its words; only details give way. */
function fromLetter(lines: Line[], addressee: string): string[] {
  const names = new Map([[addressee, addressee.includes(' ') ? 'Name' : 'First name']]);
  const sender = lines[lines.findIndex(({ text }) => GOODBYE.test(text)) + 1]?.text ?? '';
  if (PERSON.test(sender)) names.set(sender, 'My name');
  return lines.map(({ text, isItem }) => {
    const changed = escapeHtml(replaceDetails(text, names));
    return isItem ? asList([changed]) : `<p>${changed}</p>`;
  });
}

/** Template from any other document, which keeps its headings and labels: they tell what is to be written there. */
function fromSections(lines: Line[]): string[] {
  let heading = '';
  return lines.map(({ text, isHeading }, index) => {
    if (index === 0 && PERSON.test(text) && !TITLE.test(text)) return '<h2>[Name]</h2>';
    if (isHeading) {
      heading = text;
      return `<h3>${escapeHtml(text)}</h3>`;
    }
    const label = LABEL.exec(text)?.[1];
    if (label) return `<p>${escapeHtml(`${label}: ${prompt(label)}`)}</p>`;
    return `<p>${escapeHtml(text.includes('[') || !heading ? replaceDetails(text, new Map()) : prompt(heading))}</p>`;
  });
}

function byRules(lines: Line[]): string {
  const addressee = lines.map(({ text }) => GREETING.exec(text)?.[1]).find(Boolean);
  const parts = addressee ? fromLetter(lines, addressee) : fromSections(lines);
  // All lines under a heading are one text.
  return parts
    .filter((part, index) => part !== parts[index - 1])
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
  const template = models.settings.languageModel ? await byModel(models, lines) : byRules(lines);
  return /\[[^[\]]+\]/.test(template) ? template : undefined;
}
