import { type AnswerForm, aText, oneOf, orNothing } from './answer-form.ts';

// What a model has to say of a text has parts of its own, so that nobody need guess which lines are the text.

const OUTCOMES = ['written', 'nothing_to_write', 'refused'] as const;

/** How a text is asked for. */
export const TEXT: AnswerForm = {
  outcome: oneOf(
    [...OUTCOMES],
    `“${OUTCOMES[1]}” when the material tells nothing for this text, “${OUTCOMES[2]}” when you can’t or won’t do what is asked`,
  ),
  text: orNothing(aText('all of the text as it will stand there, with no word about it')),
  remarks: orNothing(aText('for the recruiter alone: why there is no text, or what is to be said about it')),
};

/** How it is asked for once more where a server gives no form. */
export const BETWEEN_MARKS =
  'Write the text between <answer> and </answer>. Where you can’t write it, or the material tells nothing for it, leave nothing between them, and say why after them.';

/** What a model has written, and what it says about that. */
export interface Written {
  /** “unmarked” where there is no telling what is the text, and what is said about it. */
  outcome: (typeof OUTCOMES)[number] | 'unmarked';
  text: string;
  remarks?: string;
}

/** Answer without the thoughts that some models write first. Their opening tag may be missing. */
export const withoutThoughts = (answer: string) =>
  answer
    .replace(/^[\s\S]*<\/think(?:ing)?>/i, '')
    .replace(/^\s*<think(?:ing)?>(?![\s\S]*<answer>)[\s\S]*/i, '');

/** What some write who have nothing to write: "N/A". */
const NONE =
  /^[^\p{L}\p{N}]*(?:n\/?a|none|nothing|null|tbd|unclear|unknown|not (?:applicable|available|known))?[^\p{L}\p{N}]*$/iu;

/** Part of an answer as Markdown. */
function wordsOf(part: unknown): string {
  if (Array.isArray(part)) return part.flatMap((one) => (textOf(one) ? `- ${textOf(one)}` : [])).join('\n');
  const text = typeof part === 'string' || typeof part === 'number' ? String(part).trim() : '';
  // Some put a text between marks of code.
  return /^```\w*\n([\s\S]*?)\n?```$/.exec(text)?.[1] ?? text;
}

/** The same, or undefined where it says nothing. */
export function textOf(part: unknown): string | undefined {
  const text = wordsOf(part);
  return NONE.test(text) ? undefined : text;
}

/** Text out of the parts of its form. */
export function takeText({ outcome, text, remarks }: Record<string, unknown>): Written {
  const words = wordsOf(text);
  const known = OUTCOMES.find((one) => one === outcome);
  return {
    outcome: known ?? (words ? 'written' : 'nothing_to_write'),
    text: words,
    remarks: textOf(remarks),
  };
}

/** Text out of an answer with marks, of which the last may be missing. Some models put both around each line. */
export function takeMarked(answer: string): Written {
  const [, marked, after] =
    /<answer>([\s\S]*?)(?:<\/answer>(?![\s\S]*<answer>)([\s\S]*))?$/i.exec(answer) ?? [];
  const text = wordsOf((marked ?? answer).replace(/\s*(?:<\/?answer>\s*)+/gi, '\n'));
  if (marked === undefined) return { outcome: 'unmarked', text };
  return { outcome: text ? 'written' : 'nothing_to_write', text, remarks: textOf(after) };
}
