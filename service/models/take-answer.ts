import { type AnswerForm, aText, bare, oneOf, orNothing, readAnswer } from './answer-form.ts';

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

/** Whether a part says no. Servers that give no form may write it as a word. */
export const saysNo = (part: unknown): boolean => /^(?:false|no)$/i.test(String(part));

/** Part of an answer as Markdown. Some models give a text parts of its own: {"who": "Ada", "what": "calls"} */
function wordsOf(part: unknown): string {
  if (Array.isArray(part)) return part.flatMap((one) => (textOf(one) ? `- ${textOf(one)}` : [])).join('\n');
  if (Object(part) === part) {
    const named = Object.entries(part as object).flatMap(([name, one]) => {
      const text = textOf(one);
      return text ? [[name, text]] : [];
    });
    return named.length === 1 ? named[0]![1]! : named.map((words) => words.join(': ')).join(', ');
  }
  const text = typeof part === 'string' || typeof part === 'number' ? String(part).trim() : '';
  // Some put a text between marks of code, or write a line's end as in code.
  const [, own = text] = /^```\w*\n([\s\S]*?)\n?```$/.exec(text) ?? [];
  return own.replace(/\\n(?!\p{Ll})/gu, '\n');
}

/** The same, or undefined where it says nothing. */
export function textOf(part: unknown): string | undefined {
  const text = wordsOf(part);
  return NONE.test(text) ? undefined : text;
}

/** Text out of the parts of its form. Parts that don't tell where it is give one that is written, but empty. */
export function takeText({ outcome, text, remarks }: Record<string, unknown>): Written {
  const words = wordsOf(text);
  const inner = readAnswer(words, TEXT);
  // Some put the whole answer into its text.
  if (inner?.outcome) return takeText(inner);
  const known = OUTCOMES.find((one) => bare(one) === bare(String(outcome)));
  return {
    outcome: known ?? (words || text === undefined ? 'written' : 'nothing_to_write'),
    text: words,
    remarks: textOf(remarks),
  };
}

/** Text out of an answer with marks, of which the last may be missing. Some models put both around each line, and talk between. */
export function takeMarked(answer: string): Written {
  const marked = [...answer.matchAll(/<answer>([\s\S]*?)(?:<\/answer>|$)/gi)].map(([, text]) => text!.trim());
  const text = wordsOf(marked.length > 0 ? marked.join('\n') : answer.replace(/<\/answer>/gi, '\n'));
  if (marked.length === 0) {
    const parts = readAnswer(text, TEXT);
    return parts?.outcome ? takeText(parts) : { outcome: 'unmarked', text };
  }
  const after = answer
    .split(/<\/answer>/i)
    .slice(1)
    .at(-1);
  return { outcome: text ? 'written' : 'nothing_to_write', text, remarks: textOf(after) };
}
