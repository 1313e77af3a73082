import { cleanText } from '../../models/clean-text.ts';
import { isNothing } from '../../models/take-answer.ts';
import { TAG_OR_BRACKET } from '../../texts/brackets.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';

/** Paragraph that holds nothing but a bracket, so that what is written there may have paragraphs and lists of its own. */
const PARAGRAPH = /<p>\s*\[((?:<(?!\/?p\b)[^<>]*>|[^[\]<])*)\]\s*<\/p>/g;

const promptOf = (html: string) => plainText(html).replace(/\s+/g, ' ').trim();

/** What the brackets of a template ask for, each once. */
export const promptsIn = (template: string): string[] => [
  ...new Set(
    [...template.matchAll(TAG_OR_BRACKET)]
      .map(([, prompt]) => promptOf(prompt ?? ''))
      .filter((prompt) => /\p{L}/u.test(prompt)),
  ),
];

/** Texts for prompts out of a numbered list in their order. What stands below a number without another one belongs to it. */
export function readNumbered(text: string, prompts: string[]): Map<string, string> {
  const found = new Map<string, string>();
  let prompt: string | undefined;
  for (const line of text.split('\n')) {
    const [, number, words = ''] = /^(?:[*_#]+ ?)?(\d+)[.):](?: |\*|$)+(.*)$/.exec(line) ?? [];
    const named = prompts[Number(number) - 1];
    const isNext = named !== undefined && !found.has(named);
    if (isNext) prompt = named;
    // Some models repeat what was asked for.
    const asked = `${prompt?.toLowerCase()}:`;
    const bare = words.replaceAll('**', '');
    const own = bare.toLowerCase().startsWith(asked) ? bare.slice(asked.length).trim() : words;
    if (isNext) found.set(named, own);
    else if (prompt) found.set(prompt, `${found.get(prompt)}\n${line}`);
  }
  for (const [name, words] of found) if (isNothing(words)) found.delete(name);
  return found;
}

/** Template with texts (Markdown or HTML) in the place of its brackets. All else stays as it is, and so do other brackets. */
export function fillGaps(template: string, texts: ReadonlyMap<string, string>): string {
  const paragraphs = template.replace(PARAGRAPH, (gap, prompt: string) => {
    const text = texts.get(promptOf(prompt));
    return text === undefined ? gap : cleanText(text);
  });
  return paragraphs.replace(TAG_OR_BRACKET, (gap, prompt: string | undefined, at: number) => {
    const text = prompt && texts.get(promptOf(prompt));
    if (!text) return gap;
    const words = plainText(cleanText(text)).replace(/\s*\n(?:• )?/g, ' ');
    const goesOn = /[.,:;!?]/.test(paragraphs.charAt(at + gap.length));
    return escapeHtml(goesOn ? words.replace(/\.$/, '') : words);
  });
}
