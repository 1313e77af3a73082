import { cleanText } from '../../models/clean-text.ts';
import { isNothing } from '../../models/take-answer.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';

/** Paragraph that holds nothing but a bracket, so that what is written there may have paragraphs and lists of its own. */
const PARAGRAPH = '<p>\\s*\\[((?:<(?!/?p\\b)[^<>]*>|[^[\\]<])*)\\]\\s*</p>';

const promptOf = (html: string) => plainText(html).replace(/\s+/g, ' ').trim();

/** What the brackets of a template ask for, each once. */
export const promptsIn = (template: string): string[] => [
  ...new Set(
    [...template.matchAll(TAG_OR_BRACKET)]
      .map(([, prompt]) => promptOf(prompt ?? ''))
      .filter((prompt) => /\p{L}/u.test(prompt)),
  ),
];

/** Number of a gap at the beginning of a line, where lists within a text are set in. */
const NUMBER = /^(?:[*_#]+ ?)?(?:\[(\d+)\]|(\d+)[.):])(?: |\*|$)+/;

/** What was asked for, as some models repeat it: "First name: Ada", "[First name] Ada". */
const REPEATED = /^(?:\[([^\]]+)\]:?|([^:]+):)\s*/;

/** Texts for prompts out of a list in their order. What stands below a number without another one belongs to it. */
export function readNumbered(text: string, prompts: string[]): Map<string, string> {
  // Of a single gap, the numbers are those of a list.
  if (prompts.length === 1 && /^2[.)] /m.test(text)) return new Map([[prompts[0]!, text]]);
  const byName = new Map(prompts.map((one) => [one.toLowerCase(), one]));
  const found = new Map<string, string>();
  let prompt: string | undefined;
  // Some models write all in one line.
  const lines = (text.includes('\n') ? text : text.replace(/ (?=\d+[.)] )/g, '\n')).split('\n');
  for (const line of lines) {
    const [mark = '', inBrackets, number] = NUMBER.exec(line) ?? [];
    const words = line.slice(mark.length);
    const plain = words.replaceAll('**', '');
    const [label = '', one, other] = REPEATED.exec(plain) ?? [];
    const repeated = byName.get((one ?? other ?? '').toLowerCase());
    const next = prompts[Number(inBrackets ?? number) - 1] ?? repeated;
    if (next && !found.has(next)) {
      found.set(next, repeated === next ? plain.slice(label.length) : words);
      prompt = next;
    } else if (prompt) found.set(prompt, `${found.get(prompt)}\n${line}`);
  }
  for (const [name, words] of found) if (isNothing(words)) found.delete(name);
  return found;
}

/** Longest text before a gap that a model may repeat, in characters with markup. */
const LONGEST_BEFORE = 200;

/** Words for a gap within a line, without those that stand around it already: "Dear Ada," in "Dear [First name],". */
function fitIn(words: string, template: string, start: number, end: number): string {
  const around = template
    .slice(Math.max(0, start - LONGEST_BEFORE), start)
    .split(/<\/?(?:h\d|li|p|t[dr])\b[^<>]*>|\]/);
  const before = plainText(around.at(-1)!).replace(/\s+/g, ' ').trim();
  const isRepeated =
    before !== '' &&
    words.toLowerCase().startsWith(before.toLowerCase()) &&
    /^[^\p{L}\p{N}]/u.test(words.slice(before.length));
  const own = isRepeated ? words.slice(before.length).trim() : words;
  return /[.,:;!?]/.test(template.charAt(end)) ? own.replace(/[.,:;]$/, '') : own;
}

const PARAGRAPH_OR_GAP = new RegExp(`${PARAGRAPH}|${TAG_OR_BRACKET.source}`, 'g');

/** Template with texts (Markdown or HTML) in the place of its brackets. All else stays as it is, and so do other brackets. */
export const fillGaps = (template: string, texts: ReadonlyMap<string, string>): string =>
  template.replace(PARAGRAPH_OR_GAP, (gap, alone?: string, within?: string, at = 0) => {
    const text = texts.get(promptOf(alone ?? within ?? ''));
    if (!text) return gap;
    const html = cleanText(text);
    if (alone) return html;
    const words = plainText(html).replace(/\s*\n(?:• )?/g, ' ');
    return escapeHtml(fitIn(words, template, at, at + gap.length)) || gap;
  });
