import { capitalizeFirstLetter } from '../../src/ui/text.ts';
import { escapeHtml, plainText } from '../texts/html.ts';

/** Part of a script or a document. */
export interface Section {
  heading: string;
  lines: string[];
}

/** Sections as people write them: each heading behind a "#", and under it its lines. */
export const sections = (text: string): Section[] =>
  text.split('# ').flatMap((section) => {
    const [heading = '', ...lines] = section.split('\n').map((line) => line.trim());
    return heading ? [{ heading, lines: lines.filter(Boolean) }] : [];
  });

/** Script or template for prompts that have its name. */
export interface ReadyText {
  /** What it is, in all words that a prompt for it may have: "rejection letter to a candidate". */
  name: string;
  /** Ways to name it. A prompt has to match each. */
  words: RegExp[];
  /** HTML, with `TOPICS` where what a prompt lists has its place. */
  html: string;
}

export const TOPICS = '{topics}';

/** Words of a prompt that ask for nothing. */
const FILLERS =
  'a an and ask by first for from give good her his i in it make me my need of on one our page phone please prepare screen screening second short simple some the their to us want we with write you your create draft generate new';

const singular = (word: string) => word.replace(/(?<=..)s$/, '');
const wordsOf = (text: string) => (text.toLowerCase().match(/[\p{L}\p{N}]+/gu) ?? []).map(singular);

/** First line of a frame for a text that nobody has got ready. */
export const NOT_READY =
  '<p>[Noterra has no ready text for this. Please write what stands in brackets, and delete this line]</p>';

const LONGEST_QUOTE = 500;

/** A prompt as it may stand within a bracket. */
export const quotePrompt = (prompt: string): string => {
  const text = prompt.replace(/[[\]]/g, '').replace(/\s+/g, ' ').trim();
  return escapeHtml(text.length > LONGEST_QUOTE ? `${text.slice(0, LONGEST_QUOTE)}…` : text);
};

/** What a prompt lists, up to its end: "interview: salary, notice", "mail about the start". */
const LIST = /^(?<named>.*?)(?::|\b(?:about|covering|including)\b)(?<list>[^.:;!?\n]+)[.!?]*$/is;
const IS_THING = /^\p{L}[\p{L}\p{N}'’/-]*(?: [\p{L}\p{N}'’/-]+){0,3}$/u;

/** Part of a prompt that names a text, and what it lists behind that. Anything else than short names is no list. */
function readPrompt(prompt: string): { named: string; things: string[] } {
  const { named = '', list = '' } = LIST.exec(prompt)?.groups ?? {};
  const things = list
    .split(/[,&]|\band\b/i)
    .map((thing) => thing.trim().replace(/^(?:an?|her|his|the|their) /i, ''))
    .filter(Boolean);
  return things.length > 0 && things.every((thing) => IS_THING.test(thing))
    ? { named, things }
    : { named: prompt, things: [] };
}

/** Whom a text is for, or about: "for a nurse", "with a warehouse worker" */
const SOMEBODY =
  /\b(?:for|of|to|with) an? (?<who>\p{L}[\p{L} -]*?)(?=$|[.,;:!?\n]| (?:about|after|at|before|from|in|on|to|who|with)\b)/giu;

/** Prompt without the jobs of those for whom a text is. It is the same for any, but not for whom texts are named. */
function withoutJobs(prompt: string, texts: ReadyText[]): string {
  const kinds = new Set(texts.flatMap(({ name }) => wordsOf(name)));
  return prompt.replace(SOMEBODY, (words, who: string) =>
    wordsOf(who).some((word) => kinds.has(word)) ? words : '',
  );
}

/**
 * The first ready text whose name a prompt has, with what the prompt lists. Where the prompt has any other words, the first line
 * says which text it is. Undefined where the prompt names none.
 */
export function findReady(
  prompt: string,
  texts: ReadyText[],
  { fillers, write }: { fillers: string; write: (things: string[]) => string },
): string | undefined {
  const { named, things } = readPrompt(prompt);
  const text = texts.find(({ words }) => words.every((one) => one.test(named)));
  if (!text) return undefined;
  const inText = ` ${wordsOf(plainText(text.html)).join(' ')} `;
  const missing = things.filter((thing) => !inText.includes(` ${wordsOf(thing).join(' ')} `));
  const topics = missing.map((thing) => escapeHtml(capitalizeFirstLetter(thing)));
  const html = text.html.replace(TOPICS, () => (topics.length > 0 ? write(topics) : ''));
  const known = new Set(wordsOf(`${FILLERS} ${fillers} ${text.name} ${inText}`));
  const others = wordsOf(text.words.reduce((rest, one) => rest.replace(one, ' '), withoutJobs(named, texts)));
  return others.every((word) => known.has(word))
    ? html
    : `<p>[This is Noterra’s ${text.name}. You asked for “${quotePrompt(prompt)}”. Please change what differs, and delete this line]</p>${html}`;
}
