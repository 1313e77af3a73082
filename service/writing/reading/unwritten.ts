import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { PRIVATE } from './left-out-topics.ts';
import { thingsIn } from './read-question.ts';
import { keepSentences, sentencesOfTalk, type TalkSentence } from './talk-sentences.ts';
import { tellingWords } from './telling-words.ts';

// "Please don't write that down": what somebody said so of stays in the transcript, and stands in no other text.

const THAT =
  '(?:(?:any of )?(?:it|that|this)|anything|any|the last (?:bit|part|thing))(?: (?:bit|one|part))?';
const NOTES =
  '(?:the |your |any |my )?(?:database|documents?|files?|notes?|paper|profile|records?|report|summary|system|write-?up|writing)';
const WRITE = `(?:(?:jot|mark|note|type|write)\\b(?!(?: \\w+)? off)(?: ${THAT}| about)?(?: down| (?:in|into|on) ${NOTES})?|(?:include|put|record|take) ${THAT} (?:down|(?:in|into|on) ${NOTES}))`;

/** Words of somebody who wants a thing not to be written down, or promises it. */
const NOT_WRITTEN = new RegExp(
  [
    `(?:^|[.!?,;:–-] |\\b(?:actually|and|because|better|but|just|maybe|only|please|so) )do not (?:please |even |go and )?${WRITE}`,
    `\\b(?:can|could|would) you (?:please |maybe |perhaps )?not ${WRITE}`,
    `\\b(?:appreciate it|better|glad|grateful|nice|prefer(?: it)?|rather)(?: if)? (?:that|we|you) (?:could|did|do|would) not ${WRITE}`,
    `\\b(?:i|we) (?:am not going to|can not|will not|would not) ${WRITE}`,
    `\\b(?:i|we) (?:am|are) not (?:noting|writing) ${THAT}`,
    `\\b(?:keep|leave|strike|take) ${THAT} (?:from|off|out of) ${NOTES}\\b`,
    `(?:^|[.!?,] |\\b(?:can|could) (?:we|you) (?:please |maybe )?|please |just )(?:keep|leave) ${THAT} out(?: please)?[.,?!]`,
    `\\bnot for ${NOTES}\\b`,
    `\\b(?:does|may|must|need|should|would) not (?:(?:have|need) to )?(?:appear|be|end up|go|land|stand) (?:in|into|on) (?:it|there|${NOTES})\\b`,
    '\\b(?:this|that|it)(?: all)? (?:stays|will stay) (?:between (?:ourselves|us|you and me)|in this room|with me)\\b|^\\W*(?:[a-z ]{1,12}, )?that stays here\\b',
    `\\b(?:not want|rather not have|not like) ${THAT} (?:(?:in|on) ${NOTES}|(?:to be )?(?:noted|written))\\b`,
    '(?<!\\b(?:anything|even|want|wanted) )\\boff the record\\b',
  ].join('|'),
);

const SHORT_FORMS: [RegExp, string][] = [
  [/’/g, "'"],
  [/\bwon't\b/g, 'will not'],
  [/\bcan(?:'t|not)\b/g, 'can not'],
  [/n't\b/g, ' not'],
  [/'m\b/g, ' am'],
  [/'re\b/g, ' are'],
  [/'ll\b/g, ' will'],
  [/'d\b/g, ' would'],
  [/\b(that|this|it)'s\b/g, '$1 is'],
];

/** Words that stand before a request in its sentence and after it; undefined where nobody asks for anything. */
function findRequest(text: string): { before: string; after: string } | undefined {
  // Most lines hold none of these words, and there are thousands of them.
  if (
    !/\b(?:include|jot|leave|keep|mark|not|notes?|off|put|record|strike|take|type|writ\w+)\b|n['’]t\b/i.test(
      text,
    )
  )
    return undefined;
  const plain = SHORT_FORMS.reduce((words, [short, long]) => words.replace(short, long), text.toLowerCase());
  const found = NOT_WRITTEN.exec(plain);
  return found
    ? { before: plain.slice(0, found.index), after: plain.slice(found.index + found[0].length) }
    : undefined;
}

const isQuestion = ({ text }: TalkSentence) => /\?\W*$/.test(text);
/** Beginning of a sentence that goes on with the one before, or a mere "Of course not." */
const GOES_ON =
  /^(?:(?:and|but|no|of course|oh|okay|so|sure|well|yeah|yes),? )*(?:because|he|it|she|that|they|this|which)\b|^\W*(?:\S+ ?){1,4}$/i;

/** Most sentences that a request is about, without those that tell nothing, as "Yes, I'm better. But don't write that down." */
const MOST_MEANT = 5;
/** Most sentences that lie between a request and what it is about. */
const FURTHEST = 30;
/** Fewest things that are named by whoever tells something. */
const FEWEST_THINGS = 2;

/** Beginning of what somebody adds to an answer: "And to be honest, my wife is ill. But don't write that down." */
const ADDS =
  /^(?:(?:and|but|so|well),? )*(?:actually|also|apart from that|besides|between (?:ourselves|us|you and me)|by the way|honestly|i should (?:add|say)|on top of that|one more thing|the other thing|to be (?:frank|honest))\b/i;

/** Number of sentences before a request that it is about: those of the last answer that tells something, and its question. */
function countMeant(before: TalkSentence[]): number {
  let [things, telling] = [0, 0];
  let topic: RegExp | undefined;
  const backwards = before.toReversed();
  for (const [index, sentence] of backwards.entries()) {
    if (isQuestion(sentence)) {
      if (things >= FEWEST_THINGS) return index + 1;
      continue;
    }
    const { text } = sentence;
    const { size } = thingsIn(text);
    if (size === 0) continue;
    // Who tells of an illness means that alone.
    const isOther = topic && !topic.test(text) && !GOES_ON.test(backwards[index - 1]!.text);
    if (isOther || telling === MOST_MEANT) return index;
    topic ??= PRIVATE.find((words) => words.test(text));
    telling++;
    things += size;
    if (ADDS.test(text) && things >= FEWEST_THINGS) {
      const next = backwards[index + 1];
      return next && isQuestion(next) ? index + 2 : index + 1;
    }
  }
  return before.length;
}

/** Places of the sentences that a request is about. */
function findMeant(sentences: TalkSentence[], request: number): number[] {
  const { before, after } = findRequest(sentences[request]!.text)!;
  const last = sentences[request - 1];
  // "Please don't write that I'm an expert" is about these words alone.
  const isOwn =
    /^ (?!(?:as|because|but|if|or|please|since|though|yet)\b)\w/.test(after) ||
    (tellingWords(before).size + numbersIn(before).length > 1 && !/^\W*(?:it|that|this)\b/.test(before));
  // "Off the record, he drinks": what comes next is meant, too. So it is where nothing was answered yet.
  const isAhead = !isOwn && (tellingWords(after).size > 1 || (last !== undefined && isQuestion(last)));
  const meant =
    isOwn || isAhead
      ? Number(last !== undefined && isQuestion(last))
      : countMeant(sentences.slice(Math.max(0, request - FURTHEST), request));
  const rest = sentences.slice(request + 1, request + FURTHEST);
  const end = isOwn
    ? 0
    : rest.findIndex((sentence, index) =>
        isAhead
          ? isQuestion(sentence) || index >= MOST_MEANT
          : isQuestion(sentence) || !GOES_ON.test(sentence.text),
      );
  const first = request - meant;
  return Array.from({ length: meant + 1 + (end < 0 ? rest.length : end) }, (_, index) => first + index);
}

/** Smallest number that is told again only by whoever means the same. */
const LEAST_TELLING = 20;
const numbersIn = (text: string) =>
  findNumbers(text).flatMap(({ value }) => (value >= LEAST_TELLING ? [value] : []));
const namesIn = (text: string) => text.match(/(?<=\b(?:at|joined) )\p{Lu}\p{Ll}{2,}/gu) ?? [];
const wordsIn = (text: string) => text.match(/\p{L}+/gu) ?? [];

/** Places of all that is not to be written down, wherever in the talk somebody comes back to it. */
function findUnwritten(sentences: TalkSentence[]): Set<number> {
  const requests = sentences.flatMap(({ text }, place) => (findRequest(text) ? [place] : []));
  const unwritten = new Set(requests.flatMap((request) => findMeant(sentences, request)));
  if (unwritten.size === 0) return unwritten;
  const first = Math.min(...unwritten);
  const told = sentences.filter((_, place) => unwritten.has(place)).map(({ text }) => text);
  const topics = PRIVATE.filter((words) => told.some((text) => words.test(text)));
  const known = sentences.slice(0, first).map(({ text }) => text);
  const fresh = <One>(find: (text: string) => One[]) => {
    const before = new Set(known.flatMap(find));
    return new Set(told.flatMap(find).filter((one) => !before.has(one)));
  };
  const [numbers, names] = [fresh(numbersIn), fresh(namesIn)];
  for (const [place, { text }] of sentences.entries())
    if (
      topics.some((words) => words.test(text)) ||
      numbersIn(text).some((one) => numbers.has(one)) ||
      wordsIn(text).some((one) => names.has(one))
    )
      unwritten.add(place);
  return unwritten;
}

interface Parted {
  /** Talk as other texts may tell it. */
  speechData: TranscriptSegment[];
  /** What stands in the transcript alone. */
  unwritten: TranscriptSegment[];
}

/** Parts a talk into what may be written down and what somebody asked to leave out. */
export function partUnwritten(lines: TranscriptSegment[]): Parted {
  if (!lines.some((line) => wasSaid(line) && findRequest(line.text)))
    return { speechData: lines, unwritten: [] };
  const sentences = sentencesOfTalk(lines);
  const unwritten = findUnwritten(sentences);
  return {
    speechData: keepSentences(lines, sentences, (place) => !unwritten.has(place)),
    unwritten: keepSentences(lines, sentences, (place) => unwritten.has(place)).filter(wasSaid),
  };
}

/** Words of somebody who tells the recruiter what others needn't know: "Between you and me, I'd take less." */
const CONFIDED = new RegExp(
  [
    'between (?:ourselves|you and me)',
    '(?:^|[.,] |\\b(?:and|but|so) )between us(?=,)',
    '(?:keep|stays?) (?:(?:it|that|this) )?(?:between us|quiet|to yourself)',
    'in (?:strict )?confidence',
    'not a word to',
    "(?:do not|don['’]t) (?:mention (?:it|that|this) to|tell) (?:anybody|anyone|her|him|my|the|them)(?= \\w+[.,!?]|[.,!?])",
    "(?:have|has)(?: not|n['’]t) told (?:anybody|anyone|her|him|my|them)",
    "(?:do|does)(?: not|n['’]t) know (?:it |that )?yet",
  ].join('|'),
  'i',
);

/** Talk without what was told in confidence, which notes may hold, but nothing that others read. */
export function withoutConfidences(lines: TranscriptSegment[]): TranscriptSegment[] {
  if (!lines.some(({ text }) => CONFIDED.test(text))) return lines;
  const sentences = sentencesOfTalk(lines);
  return keepSentences(lines, sentences, (place) => !CONFIDED.test(sentences[place]!.text));
}
