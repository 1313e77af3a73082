import { type AnswerForm, aText, oneOf, orNothing, readAnswer } from './answer-form.ts';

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
  text?: string;
  remarks?: string;
}

/** Answer without the thoughts that some models write first. Their opening tag may be missing. */
export const withoutThoughts = (answer: string) =>
  answer
    .replace(/^[\s\S]*<\/think(?:ing)?>/i, '')
    .replace(/^\s*<think(?:ing)?>(?![\s\S]*<answer>)[\s\S]*/i, '');

/** Marks around a text, whose first or last sign may be missing. */
const OPENING = /[<[]answer(?:[\]>]|[^\S\n]*$)|(?<![/\p{L}])answer>/imu;
const CLOSING = /[<[]\/answer\b[\]>]?|\/answer[\]>]/i;

/** What some write who have nothing to write: "N/A". */
const NONE =
  /^[^\p{L}\p{N}]*(?:n\/?a|none|nothing|null|tbd|unclear|unknown|not (?:applicable|available|known))?[^\p{L}\p{N}]*$/iu;

/** Text of a part of an answer, as Markdown. Undefined where it says nothing. */
export function textOf(part: unknown): string | undefined {
  if (Array.isArray(part)) {
    const items = part.flatMap((one) => textOf(one) ?? []);
    return items.map((one) => `- ${one}`).join('\n') || undefined;
  }
  const text = typeof part === 'string' || typeof part === 'number' ? String(part).trim() : '';
  // Some put a text between marks of code.
  const [, words = text] = /^```\w*\n([\s\S]*?)\n?```$/.exec(text) ?? [];
  return NONE.test(words) ? undefined : words;
}

/** Text out of an answer that keeps to its form. */
export function takeFormed(answer: string): Written | undefined {
  const parts = readAnswer(answer, TEXT);
  if (!parts) return undefined;
  const text = textOf(parts.text);
  const outcome = OUTCOMES.find((one) => one === parts.outcome) ?? (text ? 'written' : 'nothing_to_write');
  return { outcome, text, remarks: textOf(parts.remarks) };
}

/** Text out of an answer with marks. One of them may be missing, and some models put both around each line. */
export function takeMarked(answer: string): Written {
  const [before = '', ...marked] = answer.split(OPENING);
  const pieces = (marked.length > 0 ? marked : [before]).map((piece) => piece.split(CLOSING));
  const [text, remarks] = [0, 1].map((side) => textOf(pieces.map((piece) => piece[side]?.trim()).join('\n')));
  if (marked.length === 0 && !CLOSING.test(answer)) return { outcome: 'unmarked', text };
  return { outcome: text ? 'written' : 'nothing_to_write', text, remarks };
}
