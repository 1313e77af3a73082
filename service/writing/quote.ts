import { countWords, type Remark } from './remarks.ts';

/** Words with which people begin to speak, and which say nothing. */
const FILLERS =
  /^(?:(?:(?:and|but|er+|so|uh|um|well|yeah),?|(?:actually|certainly|honestly|i mean|mm|no|oh|okay|right|sure|to be honest|yes|you know)[,.]) +)+(?=\S+ \S)/i;

/** Most words of an answer that says little without its question, and of a question that is quoted. */
const [FEW_WORDS, LONGEST_QUESTION] = [6, 12];
/** Beginning of an answer that speaks of its question. */
const REFERS =
  /^(?:(?:actually|oh|well),? )?(?:absolutely|definitely|i (?:am|can|could|did|do|have|would)(?:n['’]t)?[,.]|it (?:did|does|is|was)\b|nah|no|nope|not|only|that['’]s|they (?:are|did|do)\b|yeah|yep|yes)\b/i;

/** Remark as it is quoted. */
export function quote({ text, question, weight }: Remark): string {
  const words = text.replace(FILLERS, '');
  const isShort = weight < 3 || countWords(words) <= FEW_WORDS || REFERS.test(text);
  const isAsked = question && isShort && countWords(question) <= LONGEST_QUESTION;
  const answer = isAsked ? text : words;
  return `${isAsked ? `“${question}” ` : ''}“${answer.charAt(0).toUpperCase()}${answer.slice(1)}”`;
}

const LONGEST_QUOTE = 40;

/** Remarks to be quoted together, where somebody made them one after the other. */
export function joinNeighbours(remarks: Remark[]): Remark[] {
  const joined: Remark[] = [];
  for (const remark of remarks) {
    const last = joined.at(-1);
    const isNext = last?.end === remark.place - 1 && last.speaker === remark.speaker;
    if (last && isNext && countWords(`${last.text} ${remark.text}`) <= LONGEST_QUOTE) {
      const { text, end } = remark;
      joined[joined.length - 1] = { ...last, text: `${last.text} ${text}`, end };
    } else joined.push(remark);
  }
  return joined;
}
