import type { Remark } from './remarks.ts';

const countWords = (text: string) => text.split(/\s+/).length;

/** Words with which people begin to speak, and which say nothing. */
const FILLERS =
  /^(?:(?:(?:and|but|er+|so|uh|um|well|yeah),?|(?:actually|certainly|honestly|i mean|mm|no|oh|okay|right|sure|to be honest|yes|you know)[,.]) +)+(?=\S+ \S)/i;

/** Most words of an answer that says little without its question, and of a question that is quoted. */
const [FEW_WORDS, LONGEST_QUESTION] = [6, 16];
/** Beginning of an answer that speaks of its question. */
const REFERS =
  /^(?:(?:actually|oh|well),? )?(?:a (?:bit|couple|few|little)|about|absolutely|around|both|definitely|i (?:am|can|could|did|do|have|would)(?:n['’]t)?[,.]|it (?:did|does|is|was)\b|just|mainly|maybe|mostly|nah|no|nope|not|only|probably|roughly|since|that['’]s|they (?:are|did|do)\b|until|up to|yeah|yep|yes)\b/i;

/** Words near the beginning of an answer that stand for what was asked. */
const STANDS_FOR = /^(?:that|these|this|those)\b|^(?:\S+ ){0,3}(?:it|one|ones|them)\b/i;

/** Remark as it is quoted, with the name of whoever made it where several people are quoted. */
export function quote({ text, question }: Pick<Remark, 'text' | 'question'>, speaker = ''): string {
  const words = text.replace(FILLERS, '');
  const isShort = countWords(words) <= FEW_WORDS || REFERS.test(text) || STANDS_FOR.test(words);
  const isAsked = question && isShort && countWords(question) <= LONGEST_QUESTION;
  const answer = isAsked ? text : words;
  // The question is somebody else's.
  const before = `${isAsked ? `“${question}” ` : ''}${speaker && `${speaker}: `}`;
  return `${before}“${answer.charAt(0).toUpperCase()}${answer.slice(1)}”`;
}

const LONGEST_QUOTE = 40;

/** Remarks to be quoted together, where somebody made them one after the other. */
export function joinNeighbours(remarks: Remark[]): Remark[] {
  const joined: Remark[] = [];
  for (const remark of remarks) {
    const last = joined.at(-1);
    const isNext = last?.place === remark.place - 1 && last.speaker === remark.speaker;
    // Where nobody is named, the next line may be somebody else's.
    const isSame = isNext && (remark.speaker !== '' || last.lines[1] === remark.lines[1]);
    if (last && isSame && countWords(`${last.text} ${remark.text}`) <= LONGEST_QUOTE) {
      const { text, place, lines } = remark;
      const both = { ...last, text: `${last.text} ${text}`, place, lines };
      joined[joined.length - 1] = both;
    } else joined.push(remark);
  }
  return joined;
}
