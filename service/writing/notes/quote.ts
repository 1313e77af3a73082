import type { Remark } from '../reading/remarks.ts';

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

/** Somebody who does something, or what they would do if it were as was asked. */
const [SUBJECT, WOULD] = [
  /\b(?:he|i|it|she|that|there|they|we|who|you)\b|\p{L}['’](?:m|re|s|ve)\b/iu,
  /^(?:he|i|she|they|we)(?:['’]d| would)\b(?! (?:like|love|need|say|want)\b)/i,
];

/** Whether an answer tells little to whoever doesn't know what was asked. */
function needsQuestion(text: string, words: string): boolean {
  const [start = ''] = words.split(/[,.;:!?]/);
  const isWhole = countWords(words) > FEW_WORDS && countWords(start) > 2 && SUBJECT.test(start);
  return !isWhole || [REFERS.test(text), STANDS_FOR.test(words), WOULD.test(words)].some(Boolean);
}

/** The last part of a long question, which is what was asked: "Before we go on, what are you on now?" */
const LAST_PART =
  /[,.;–] (?:(?:and|but|or|so),? )?((?:(?:are|can|could|did|do|have|were|will|would) you|how|what|when|where|which|who|why)\b[^,;–]+\?)$/i;

/** Signs of a question. Other sentences that led to an answer are no help to whoever reads it. */
const ASKS = /\?$|\b(?:describe|(?:give|run|take|talk|tell|walk) (?:me|us))\b/i;

/** Question as it is quoted; empty where it is too long. */
function shortenQuestion(question: string): string {
  if (!ASKS.test(question)) return '';
  const short = countWords(question) > LONGEST_QUESTION ? (LAST_PART.exec(question)?.[1] ?? '') : question;
  return countWords(short) > LONGEST_QUESTION ? '' : short;
}

/** Sentence without the words with which people begin to speak. */
export function withoutFillers(text: string): string {
  const words = text.replace(FILLERS, '');
  return `${words.charAt(0).toUpperCase()}${words.slice(1)}`;
}

/** Length of a sentence's end by which it is found again, whatever fillers were left out. */
const LONGEST_END = 20;

const quoted = (text: string) => `“${text.charAt(0).toUpperCase()}${text.slice(1)}”`;

/**
 * Remark as it is quoted, with the name of whoever made it where several people are quoted, and with its question where it says
 * little by itself. Where no title tells what it is about, any answer has its question.
 */
function quote({ text, question }: Pick<Remark, 'text' | 'question'>, speaker: string, hasTitle: boolean) {
  const words = text.replace(FILLERS, '');
  const name = speaker && `${speaker}: `;
  const asked = (!hasTitle || needsQuestion(text, words)) && shortenQuestion(question);
  // The question is somebody else's.
  return asked ? `${quoted(asked)} ${name}“${text}”` : name + quoted(words);
}

/** Answer of several sentences as a document quotes it, with its question where it speaks of that. */
export function quoteAnswer(answer: Remark[]): string {
  const [{ text, question }] = answer as [Remark];
  const words = text.replace(FILLERS, '');
  const whole = [words, ...answer.slice(1).map((remark) => remark.text)].join(' ');
  const asked = REFERS.test(words) || STANDS_FOR.test(words) ? shortenQuestion(question) : '';
  return asked ? `${quoted(asked)} ${quoted(whole)}` : quoted(whole);
}

/** Remarks as they are quoted one below the other. A question that stands above already is not repeated. */
export function quoteAll(remarks: Remark[], isNamed: boolean, hasTitle: boolean): string[] {
  let above = '';
  return remarks.map(({ text, question, speaker }) => {
    const isAbove = question !== '' && above.includes(question.slice(-LONGEST_END));
    const line = quote({ text, question: isAbove ? '' : question }, isNamed ? speaker : '', hasTitle);
    above = isAbove ? above + line : line;
    return line;
  });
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
