import { capitalizeFirstLetter } from '../../../src/ui/text.ts';
import { LONGEST_QUOTE, type Remark, type Spoken } from '../reading/remarks.ts';

const countWords = (text: string) => text.split(/\s+/).length;

/** Words with which people begin to speak, and which say nothing. */
const FILLERS =
  /^(?:(?:(?:and|but|er+|so|uh|um|well|yeah),?|(?:actually|certainly|honestly|i mean|mm|no|oh|okay|right|sure|to be honest|yes|you know)[,.]) +)+(?=\S+ \S)/i;

/** Most words of an answer that says little without its question, and of a question that is quoted. */
const [FEW_WORDS, LONGEST_QUESTION] = [6, 30];
/** Beginning of an answer that speaks of its question. */
const REFERS = /^(?:(?:actually|oh|well),? )?(?:just|nah|no|nope|not|only|since|until|up to|yeah|yep|yes)\b/i;

/** Words near the beginning of an answer that stand for what was asked. */
const STANDS_FOR =
  /^(?:that|these|this|those)\b|^(?:[^ ,]+ ){0,4}(?:it|one(?! (?:hundred|of|point))|ones|them)\b|\bbefore that\b|\ba \S+ one\b/i;

/** Somebody or something that does or is something, or what somebody would do if it were as was asked. */
const [SUBJECT, WOULD] = [
  /\b(?:are|he|i|is|it|my|our|she|that|there|they|was|we|were|who|you)\b|\p{L}['’](?:m|re|s|ve)\b/iu,
  /^(?:he|i|she|they|we)(?:['’]d| would)\b(?! (?:like|love|need|say|want)\b)/i,
];

/** Words before the first pause. */
const startOf = (words: string) => words.split(/[,.;:!?]/)[0]!;

/** Whether an answer is no sentence of its own: "First a call." "I would." */
const isPart = (words: string): boolean =>
  countWords(startOf(words)) <= 2 || !SUBJECT.test(startOf(words)) || WOULD.test(words);

/** Whether a sentence is understood by whoever knows no other, or only what it is about. */
export function standsAlone(text: string, isNamed: boolean): boolean {
  const words = text.replace(FILLERS, '');
  return !STANDS_FOR.test(words) && (!isPart(words) || (isNamed && countWords(words) > FEW_WORDS));
}

/** Sentence without the words with which people begin to speak, and without the comma where somebody paused behind it. */
export const withoutFillers = (text: string): string =>
  capitalizeFirstLetter(text.replace(FILLERS, '').replace(/,$/, '.'));

const quoted = (text: string) => `“${capitalizeFirstLetter(text)}”`;

/**
 * Remark as it is quoted, with the name of whoever made it where several people are quoted, and with its question where it says
 * little by itself. Where no title tells what it is about, any answer has its question.
 */
export function quote({ text, question, place, span }: Remark, speaker: string, isTitled: boolean): string {
  const words = text.replace(FILLERS, '');
  const name = speaker && `${speaker}: `;
  // An answer that begins with "I don't think so", or a mere name.
  const isLed = span[0] < place && countWords(startOf(words)) <= FEW_WORDS;
  const isShort = countWords(words) <= FEW_WORDS;
  const isAsked = isLed || !isTitled || isShort || REFERS.test(text) || !standsAlone(text, false);
  const asked = isAsked && countWords(question) <= LONGEST_QUESTION ? question : '';
  // The question is somebody else's.
  return asked ? `${quoted(asked)} ${name}“${text}”` : name + quoted(words);
}

/**
 * Remarks as they are quoted: each with its whole answer, and together with what was said next. Where that is too long, it is quoted
 * from the answer's beginning on, or else by itself, without the question, to which it may be no answer.
 */
export function joinNeighbours(remarks: Remark[], sentences: Spoken[]): Remark[] {
  const joined: Remark[] = [];
  const textOf = ([first, end]: Remark['span']) =>
    sentences
      .slice(first, end + 1)
      .map(({ text }) => text)
      .join(' ');
  for (const remark of remarks) {
    const { speaker, span, answer, lines } = remark;
    const last = joined.at(-1);
    const isNext = last?.speaker === speaker && answer[0] <= last.span[1] + 1;
    // Where nobody is named, the next line may be somebody else's.
    const isSame = isNext && (speaker !== '' || last.lines[1] === lines[1]);
    if (isSame && span[1] <= last.span[1]) continue;
    const first = isSame ? last.span[0] : answer[0];
    const whole = [answer[1], span[1]]
      .map((end): Remark['span'] => [first, end])
      .find((one) => countWords(textOf(one)) <= LONGEST_QUOTE);
    if (whole && isSame) joined[joined.length - 1] = { ...last, text: textOf(whole), span: whole, lines };
    else if (whole) joined.push({ ...remark, text: textOf(whole), span: whole });
    else joined.push({ ...remark, question: answer[0] === span[0] ? remark.question : '' });
  }
  return joined;
}
