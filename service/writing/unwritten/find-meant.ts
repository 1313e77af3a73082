import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { splitSentences } from '../../texts/html.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import { findNumbers } from '../amounts/numbers.ts';
import { TOPICS } from '../reading/left-out-topics.ts';
import { thingsIn } from '../reading/read-question.ts';
import { partSpoken, type TalkSentence } from '../reading/talk-sentences.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { DELICATE } from './delicate.ts';
import { type NotToWrite, readWish, type Wish } from './read-wish.ts';

// Which sentences somebody means who asks not to write a thing down: those before, those that come next, or those that tell of
// what was named.

/** Sentence with who says it, and what it asks not to write down or allows. */
export interface Sentence extends TalkSentence, Wish {
  place: number;
  speaker: string;
  isQuestion: boolean;
}

/** Words without any sign that were said in one breath are parted, so that not all of them go. */
const LONGEST_BREATH = 20;
const partBreath = (text: string): string[] =>
  /[.,;?!]/.test(text.slice(0, -1)) || text.split(' ').length <= LONGEST_BREATH
    ? [text]
    : text.split(/ (?=(?:and|anyway|but|okay|so|then|yeah) )/i);

/** Some recognisers write no question marks. */
const IS_QUESTION =
  /\?\W*$|^(?:(?:and|but|okay|right|so|thanks|well),? )*(?:(?:are|can|could|did|do|does|have|is|was|were|will|would) (?:he|it|she|that|the|there|they|this|you|your)|how|what|when|where|which|who|why)\b[^.!?,]*$/i;

export const readSentences = (lines: TranscriptSegment[]): Sentence[] =>
  lines
    .flatMap((segment, line) =>
      wasSaid(segment)
        ? splitSentences(segment.text)
            .flatMap(partSpoken)
            .flatMap(partBreath)
            .map((text) => ({ line, text, speaker: segment.speaker }))
        : [],
    )
    .map((sentence, place, all) => ({
      ...sentence,
      place,
      isQuestion: IS_QUESTION.test(sentence.text),
      ...readWish(sentence.text, all[place - 1]?.text),
    }));

/** Beginning of a sentence that goes on with the one before, or a mere "Of course not." */
const GOES_ON =
  /^(?:(?:and|but|no|of course|oh|okay|so|sure|well|yeah|yes),? )*(?:because|he|it|she|that|they|this|which)\b|^\W*(?:\S+ ?){1,4}$/i;
/** The same where it can't be told without the one before. */
const NEEDS_LAST = /^(?:(?:and|but|so|then|well),? )*(?:because|he|it|she|that|then|they|this)\b/i;
/** Question on what was just told: "Really?" "How long did it last?" */
const ASKS_ON =
  /^(?:(?:and|but|oh|so),? )*(?:how (?:bad|come|so)|oh|really|seriously|since when|then|what|when|where|who|why)\W*$|^(?!.*\b(?:anything|something) else\b)(?=\W*(?:\S+ ?){1,10}$).*\b(?:happened|it|that|them|this|those|why)\b(?! you)/i;
/** Beginning of what somebody says of another matter. */
const TURNS_AWAY =
  /^(?:(?:and|but|so|well),? )*(?:anyway|apart from (?:it|that)|as for|besides|by the way|in general|other than that|otherwise)\b/i;
/** Beginning of what somebody adds to an answer: "And to be honest, my wife is ill. But don't write that down." */
const ADDS =
  /^(?:(?:and|but|so|well),? )*(?:actually|also|apart from that|besides|between (?:ourselves|us|you and me)|by the way|honestly|i should (?:add|say)|on top of that|one more thing|the other thing|to be (?:frank|honest))\b/i;
/** Words for something that was said long before. */
const FAR = /\b(?:at the (?:beginning|start)|before|earlier)\b/;

/** Most sentences that a request is about, without those that tell nothing, as "Yes, I'm better. But don't write that down." */
const MOST_MEANT = 5;
/** Most sentences that lie between a request and what it is about. */
const FURTHEST = 30;
/** Fewest things that are named by whoever tells something. */
const FEWEST_THINGS = 2;

/** Smallest number that is told again only by whoever means the same. */
const LEAST_TELLING = 20;
export const numbersIn = (text: string) =>
  findNumbers(text).flatMap(({ value }) => (value >= LEAST_TELLING ? [value] : []));

const isDelicate = (text: string) => DELICATE.some((words) => words.test(text));
/** Whether a sentence tells something, and neither asks nor says what is to be left out. */
const isTold = ({ request, isQuestion }: Sentence) => !request && !isQuestion;
const tellsSomething = (sentence: Sentence) => isTold(sentence) && thingsIn(sentence.text).size > 0;

/** Number of sentences before a request that it is about: those of the last answer that tells something, and its question. */
function countMeant(before: Sentence[]): number {
  let [things, telling] = [0, 0];
  let topic: RegExp | undefined;
  const backwards = before.toReversed();
  for (const [index, { text, isQuestion }] of backwards.entries()) {
    if (isQuestion) {
      if (things >= FEWEST_THINGS) return index + 1;
      continue;
    }
    const { size } = thingsIn(text);
    if (size === 0 && !isDelicate(text)) continue;
    // Who tells of an illness means that alone.
    const isOther = topic && !isDelicate(text) && !GOES_ON.test(backwards[index - 1]!.text);
    if (isOther || telling === MOST_MEANT) return index;
    topic ??= DELICATE.find((words) => words.test(text));
    telling++;
    things += topic ? FEWEST_THINGS : size;
    if (ADDS.test(text) && things >= FEWEST_THINGS) return index + (backwards[index + 1]?.isQuestion ? 2 : 1);
  }
  return before.length;
}

/**
 * What goes on with a matter after one of its sentences: words of the same person, and questions on it with their answers. So many
 * of the former count whatever they begin with. After a request that tells nothing, all do until something is told.
 */
function goOn(sentences: Sentence[], from: number, most: number, isUntold = false): number[] {
  const places: number[] = [];
  let told = isUntold ? undefined : sentences[from];
  let isAnswer = false;
  let left = most;
  for (const sentence of sentences.slice(from + 1, from + FURTHEST)) {
    const { place, text, speaker, line, isQuestion, request, allowed } = sentence;
    if (allowed || TURNS_AWAY.test(text)) break;
    const isOwn = speaker === told?.speaker && (speaker !== '' || line === told.line);
    if (isQuestion && !request) {
      if (told && !ASKS_ON.test(text)) break;
      isAnswer = told !== undefined;
    } else {
      if (isAnswer || (isOwn && left-- > 0)) isAnswer = false;
      else if (told && !request && !GOES_ON.test(text)) break;
      if (tellsSomething(sentence)) told ??= sentence;
    }
    places.push(place);
  }
  return places;
}

/** The sentences of the same person without which one can't be understood. */
function goBack(sentences: Sentence[], from: number): number[] {
  const { speaker } = sentences[from]!;
  const start = sentences.findLastIndex(
    ({ place, text }) =>
      place <= from && !(NEEDS_LAST.test(text) && sentences[place - 1]?.speaker === speaker),
  );
  const first = Math.max(start, from - MOST_MEANT);
  return sentences.slice(first, from).flatMap((one) => (one.isQuestion ? [] : [one.place]));
}

/** Other words for those of whom people speak. */
const SAME = ['boss chef director gaffer manager owner supervisor', 'ex ex-husband ex-wife husband wife'].map(
  tellingWords,
);
/** Words of requests that name nothing. */
const NAMES_NOTHING = tellingWords(
  'bit call client end going hat lip next part pen sealed second secret should stay stayed thing way would',
);
/** Company for which somebody works. */
const NAMES_COMPANY = /\b(?:at|for|joined|with) (?:the )?\p{Lu}\p{Ll}/u;

/** Sentences that tell of what was named: by its words, or by others on the same delicate matter. */
function findNamed(sentences: Sentence[], named: string): { places: number[]; isSure: boolean } {
  const words = new Set([...tellingWords(named)].filter((word) => !NAMES_NOTHING.has(word)));
  for (const same of SAME)
    if ([...words].some((word) => same.has(word))) for (const one of same) words.add(one);
  const name = named.replace(/^(?:about )?(?:(?:her|his|my|our|the|their|your) )?/, '');
  const matters = DELICATE.filter((one) => one.test(named) || one.test(`my ${name}`));
  const placesOf = (isMeant: (text: string) => boolean) =>
    sentences.flatMap(({ place, text, request }) => (!request && isMeant(text) ? [place] : []));
  const found = placesOf(
    (text) =>
      [...tellingWords(text)].some((word) => words.has(word)) || matters.some((one) => one.test(text)),
  );
  if (found.length > 0) return { places: found, isSure: true };
  const topics = TOPICS.filter(({ names }) => names.test(name));
  const isMeant = (text: string) =>
    topics.some(({ said, isNames }) => said?.test(text) || (isNames && NAMES_COMPANY.test(text)));
  return { places: placesOf(isMeant), isSure: false };
}

/** What a request is about. */
interface Meant {
  /** Places of the sentences that tell it. Others that come back to the same are meant, too. */
  told: number[];
  /** Places of what goes along with them. */
  around: number[];
  /** Whether it's certain that this is all. */
  isSure: boolean;
}

/** Words around a request that tell nothing. */
const TELLS_NOTHING =
  /\b(?:anyway|christ|course|fine|god|gosh|great|guess|hang|hey|jesus|listen|look|love|moment|no|oh|okay|please|right|second|should|sorry|stop|tell|thank|thanks|told|understood|wait|well|would|yeah|yes)\b|[A-Z]+/g;
const isTelling = (plain: string) => {
  const words = plain.replace(TELLS_NOTHING, '');
  return tellingWords(words).size + numbersIn(words).length > 1;
};

/** What comes next on "off the record", up to another matter. */
const findStretch = (sentences: Sentence[], place: number): number[] =>
  goOn(sentences, place, MOST_MEANT, !isTelling(sentences[place]!.request!.after));

interface Named extends ReturnType<typeof findNamed> {
  around: number[];
}

/** What was found in a talk by each name, since many requests may name the same. */
const named = new WeakMap<Sentence[], Map<string, Named>>();
function findWithNeighbours(sentences: Sentence[], name: string): Named {
  const known = named.get(sentences) ?? new Map<string, Named>();
  named.set(sentences, known);
  const before = known.get(name);
  if (before) return before;
  const found = findNamed(sentences, name);
  const places = found.places.flatMap((one) => [...goBack(sentences, one), ...goOn(sentences, one, 1)]);
  const all = { ...found, around: [...new Set(places)] };
  known.set(name, all);
  return all;
}

/** What somebody means who has named it. */
function findByName(sentences: Sentence[], place: number, { named, isClause }: NotToWrite): Meant {
  const found = findWithNeighbours(sentences, named);
  if (found.isSure) return { told: found.places, around: found.around, isSure: true };
  // "Please don't write that I'm an expert" is about these words alone.
  if (isClause) return { told: [place], around: [], isSure: true };
  const last = findLast(sentences, place);
  return {
    told: [],
    around: [place, ...(found.places.length > 0 ? found.places : last.told)],
    isSure: false,
  };
}

/** What somebody means who says "that" of what was told before. */
function findLast(sentences: Sentence[], place: number): Meant {
  const before = sentences.slice(Math.max(0, place - FURTHEST), place);
  const answer = before.slice(before.length - countMeant(before));
  const told = answer.filter(isTold);
  const delicate = told.filter(({ text }) => isDelicate(text));
  const earlier = before.filter((one) => isTold(one) && isDelicate(one.text));
  const { before: words, after } = sentences[place]!.request!;
  // It may be about what was told before the last answer.
  const isFar =
    FAR.test(words + after) || (delicate.length === 0 && told.at(-1) !== before.at(-1) && earlier.length > 0);
  const meant = [...(delicate.length > 0 ? delicate : told), ...(isFar ? earlier : [])];
  return {
    told: meant.map((one) => one.place),
    around: [...answer.map((one) => one.place), place, ...goOn(sentences, place, 0)],
    isSure: !isFar && told.length > 0,
  };
}

/** Whether what is said around a request in its own sentence is all that it means: "I'm on sixty two, but don't put that in." */
const isWhole = ({ text, request }: Sentence): boolean =>
  request!.isSecret ||
  isDelicate(text) ||
  numbersIn(text).length > 0 ||
  // "I'd be much obliged if you kept that to yourself" tells nothing.
  (thingsIn(request!.before).size >= FEWEST_THINGS && !/\bif\b/.test(request!.before));

/** What the request at a place is about. */
export function findMeant(sentences: Sentence[], place: number): Meant {
  const sentence = sentences[place]!;
  const { text, speaker, line } = sentence;
  const request = sentence.request!;
  const { before, after, isSecret, points } = request;
  if (request.named && !request.isHint) return findByName(sentences, place, request);
  const [last, next] = [sentences[place - 1], sentences[place + 1]];
  const isOwn = isTelling(before) || (isSecret && points !== 'back' && /[a-z] [a-z]/.test(before));
  const isUnanswered = last?.isQuestion && !last.request && (speaker === '' || last.speaker !== speaker);
  // "Off the record, he drinks": what comes next is meant, too. So it is where nothing was answered yet.
  const isAhead =
    points === 'ahead' ||
    (isTelling(after) && (isSecret || /^ *(?:DOWN |PAPER )?but /.test(after))) ||
    (!isOwn && points !== 'back' && (!last || isUnanswered));
  if (isAhead) {
    const stretch = findStretch(sentences, place);
    const told = stretch.filter((one) => isTold(sentences[one]!));
    return { told: [place, ...told], around: stretch, isSure: true };
  }
  if (isOwn && isWhole(sentence))
    return {
      told: [place],
      around: [...goBack(sentences, place), ...goOn(sentences, place, 0)],
      isSure: true,
    };
  const meant = findLast(sentences, place);
  // "This stays with me. We're closing the shop."
  const mayBegin = (isSecret && !/\bthat\b/i.test(text)) || /\bthis\b/i.test(text);
  if (!mayBegin || next?.line !== line || !tellsSomething(next)) return meant;
  return { ...meant, around: [...meant.around, ...findStretch(sentences, place)] };
}

/** Whether a request only answers the one before: "Don't write that." "I won't." */
export function isReply(sentences: Sentence[], place: number): boolean {
  const { named, before, after } = sentences[place]!.request!;
  const last = sentences
    .slice(Math.max(0, place - 3), place)
    .findLast((one) => one.request ?? tellsSomething(one));
  return last?.request !== undefined && !named && !isTelling(before) && !isTelling(after);
}

/** Whether somebody allows after a request to write down what it meant, and not only what was said since. */
export const isTakenBack = (sentences: Sentence[], request: number, { told, around }: Meant): boolean =>
  sentences.slice(request + 1, request + FURTHEST).some(({ place, allowed }) => {
    if (!allowed || allowed.isNext || isTelling(allowed.before)) return false;
    const [first, ...others] = sentences.slice(request + 1, place).filter(tellsSomething);
    return !first || (others.length === 0 && [...told, ...around].includes(first.place));
  });
