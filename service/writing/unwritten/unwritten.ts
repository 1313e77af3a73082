import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { thingsIn } from '../reading/read-question.ts';
import { keepSentences, sentencesOfTalk } from '../reading/talk-sentences.ts';
import { DELICATE, mayHarm } from './delicate.ts';
import { findMeant, isReply, isTakenBack, numbersIn, readSentences, type Sentence } from './find-meant.ts';

// "Please don't write that down": what somebody said so of stays in the transcript, and stands in no other text. Where it isn't
// certain what is meant, more is left out rather than less, and the notes say that somebody should look at them.

/** Names within sentences. Days and months tell nothing. */
const namesIn = (text: string) =>
  text.match(
    /(?<=[\p{Ll}\d,] )(?!(?:Mon|Tues|Wednes|Thurs|Fri|Satur|Sun)day|(?:Jan|Febr)uary|March|April|May|June|July|August|(?:Septem|Octo|Novem|Decem)ber)\p{Lu}\p{Ll}{2,}/gu,
  ) ?? [];
const wordsIn = (text: string) => text.match(/\p{L}+/gu) ?? [];
/** Fewest words that two sentences on the same matter share, where it's no delicate one. */
const FEWEST_SHARED = 3;

/** Places of the sentences that come back to what isn't to be written down. */
function findAgain(sentences: Sentence[], told: Set<number>): number[] {
  const first = Math.min(...told);
  const texts = sentences.filter(({ place }) => told.has(place)).map(({ text }) => text);
  const topics = DELICATE.filter((words) => texts.some((text) => words.test(text)));
  const known = sentences.slice(0, first).map(({ text }) => text);
  const fresh = <One>(find: (text: string) => Iterable<One>) => {
    const own = new Set(texts.flatMap((text) => [...find(text)]));
    // An hour of talk is read for it only where there is something to compare.
    for (const text of own.size > 0 ? known : []) for (const one of find(text)) own.delete(one);
    return own;
  };
  const allNames = new Set(sentences.flatMap(({ text }) => namesIn(text)));
  const numbers = fresh(numbersIn);
  const names = fresh((text) => wordsIn(text).filter((word) => allNames.has(word)));
  const things = fresh((text) => thingsIn(text).keys());
  const isAgain = ({ text }: Sentence) =>
    topics.some((words) => words.test(text)) ||
    (numbers.size > 0 && numbersIn(text).some((one) => numbers.has(one))) ||
    (names.size > 0 && wordsIn(text).some((one) => names.has(one))) ||
    [...thingsIn(text).keys()].filter((one) => things.has(one)).length >= FEWEST_SHARED;
  return sentences.filter(isAgain).map(({ place }) => place);
}

interface Unwritten {
  places: Set<number>;
  /** Places of the requests of which it isn't certain what they mean. */
  unsure: number[];
}

/** All that is not to be written down, wherever in the talk somebody comes back to it. */
function findUnwritten(sentences: Sentence[]): Unwritten {
  const [told, places] = [new Set<number>(), new Set<number>()];
  const unsure: number[] = [];
  for (const { place, request } of sentences) {
    if (!request) continue;
    if (isReply(sentences, place)) continue;
    const meant = findMeant(sentences, place);
    // "Don't tell them", say those who would take less, and those who joke.
    const isHarmful = meant.told.some((one) => mayHarm(sentences[one]!.text));
    if ((request.isHint && !isHarmful) || isTakenBack(sentences, place, meant)) continue;
    if (!request.isHint) for (const one of meant.told) told.add(one);
    for (const one of [place, ...meant.told, ...meant.around]) places.add(one);
    if (!meant.isSure) unsure.push(place);
  }
  if (places.size === 0) return { places, unsure };
  if (told.size > 0) for (const place of findAgain(sentences, told)) places.add(place);
  // A question says little without any of its answers, and may tell what they were.
  let isAnyKept = true;
  for (const { place, isQuestion } of sentences.toReversed()) {
    if (isQuestion && !isAnyKept) places.add(place);
    if (isQuestion) isAnyKept = places.has(place) && isAnyKept;
    else isAnyKept ||= !places.has(place);
  }
  return { places, unsure };
}

interface Parted {
  /** Talk as other texts may tell it. */
  speechData: TranscriptSegment[];
  /** What stands in the transcript alone. */
  unwritten: TranscriptSegment[];
  /** Lines that ask for it, and of which it isn't certain what they mean. */
  unsure: TranscriptSegment[];
}

/** Parts a talk into what may be written down and what somebody asked to leave out. */
export function partUnwritten(lines: TranscriptSegment[]): Parted {
  const sentences = readSentences(lines);
  const { places, unsure } = findUnwritten(sentences);
  if (places.size === 0) return { speechData: lines, unwritten: [], unsure: [] };
  return {
    speechData: keepSentences(lines, sentences, (place) => !places.has(place)),
    unwritten: keepSentences(lines, sentences, (place) => places.has(place)).filter(
      ({ isNotice }) => !isNotice,
    ),
    unsure: unsure.map((place) => lines[sentences[place]!.line]!),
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
