import { isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { parseHtml, plainText, splitSentences, toHtml } from '../../texts/html.ts';
import type { TeamTexts } from './passages.ts';
import { sentencesOfTalk, type TalkSentence } from './talk-sentences.ts';

// Whoever corrects a quote in a note knows better than the transcript. Documents, fields and answers quote the talk anew, so
// they take the corrected words.

/** Most sentences in notes that are looked for in the talk, and most that are taken for corrected ones. */
const [MOST_QUOTED, MOST_CORRECTED] = [400, 40];

/** How alike a corrected sentence and the one that was heard are, and the same right after words that stand before both. */
const [LEAST_ALIKE, LEAST_ALIKE_IN_PLACE] = [0.6, 0.4];

const bare = (text: string) =>
  text
    .toLowerCase()
    .replace(/[^\p{L}\p{N}]+/gu, ' ')
    .trim();

const pairsOf = (text: string) => new Set(Array.from(text, (_, at) => text.slice(at, at + 2)));

/** Share of the pairs of letters that two texts have in common. */
function likeness(one: Set<string>, other: Set<string>): number {
  let shared = 0;
  for (const pair of one) if (other.has(pair)) shared++;
  return (2 * shared) / (one.size + other.size);
}

/** Quoted sentences of a note, line by line. */
const quotesIn = (html: string): string[][] =>
  plainText(html)
    .split('\n')
    .map((line) => [...line.matchAll(/“([^“”]+)”/g)].flatMap(([, quoted]) => splitSentences(quoted!)));

/** Quoted sentences that somebody has corrected in a note, each with what it is now. */
export function correctedQuotes(before: string, after: string): Map<string, string> {
  const [old, fresh] = [quotesIn(before), quotesIn(after)];
  const known = (lines: string[][]) => new Set(lines.flat());
  const [had, has] = [known(old), known(fresh)];
  const gone = old.flat().filter((quote) => !has.has(quote));
  const added = fresh.flat().filter((quote) => !had.has(quote));
  // Whole lines that were added or removed correct nothing.
  if (gone.length > MOST_CORRECTED || added.length > MOST_CORRECTED) return new Map();
  return new Map(
    gone.flatMap((quote): [string, string][] => {
      const pairs = pairsOf(bare(quote));
      const [best] = added
        .map((text) => ({ text, score: likeness(pairs, pairsOf(bare(text))) }))
        .sort((a, b) => b.score - a.score);
      return best && best.score > LEAST_ALIKE_IN_PLACE ? [[quote, best.text]] : [];
    }),
  );
}

/** Text (HTML) with corrected quotes. */
export function withQuotes(html: string, corrected: ReadonlyMap<string, string>): string {
  const nodes = parseHtml(html);
  const texts = DomUtils.filter(isText, nodes);
  const found = [...corrected].filter(([quote]) => texts.some(({ data }) => data.includes(quote)));
  for (const text of texts)
    for (const [quote, now] of found) text.data = text.data.replaceAll(quote, () => now);
  return found.length > 0 ? toHtml(nodes) : html;
}

interface Sentence extends TalkSentence {
  place: number;
  bare: string;
}

/** Sentences of a talk, by which corrected ones are found. */
class Heard {
  readonly #sentences: Sentence[];
  readonly #byLastWord: Map<string, Sentence[]>;
  /** Pairs of letters of each sentence, once any was corrected. */
  #pairs?: Set<string>[];

  constructor(speech: TranscriptSegment[]) {
    this.#sentences = sentencesOfTalk(speech).map((one, place) => ({ ...one, place, bare: bare(one.text) }));
    this.#byLastWord = Map.groupBy(this.#sentences, (sentence) => sentence.bare.split(' ').at(-1)!);
  }

  /** Sentence that ends with these bare words. Notes leave out the fillers before them. */
  find = (words: string) =>
    this.#byLastWord.get(words.split(' ').at(-1)!)?.find((sentence) => sentence.bare.endsWith(words));

  /** Sentence that was corrected: one that is much like it, or somewhat like it and stands right behind the one before. */
  findCorrected(words: string, before = Number.NaN): TalkSentence | undefined {
    this.#pairs ??= this.#sentences.map((sentence) => pairsOf(sentence.bare));
    const own = pairsOf(words);
    let [best, most]: [TalkSentence | undefined, number] = [undefined, 0];
    for (const [place, pairs] of this.#pairs.entries()) {
      const isNext = place === before + 1 || place === before + 2;
      const lead = likeness(own, pairs) - (isNext ? LEAST_ALIKE_IN_PLACE : LEAST_ALIKE);
      if (lead > most) [best, most] = [this.#sentences[place], lead];
    }
    return best;
  }
}

/** Meeting whose talk has the words that members gave it in their notes. */
export function correctTalk<Texts extends TeamTexts>(meeting: Texts): Texts {
  const quotes = (meeting.changedNotes ?? []).flatMap(quotesIn).slice(0, MOST_QUOTED);
  if (quotes.length === 0) return meeting;
  const speechData = (meeting.speechData ?? []).map((segment) => ({ ...segment }));
  const heard = new Heard(speechData);
  let left = MOST_CORRECTED;
  for (const sentences of quotes) {
    let before: number | undefined;
    for (const sentence of sentences) {
      const words = bare(sentence);
      const same = heard.find(words);
      const corrected = same || left-- <= 0 ? undefined : heard.findCorrected(words, before);
      const segment = corrected && speechData[corrected.line]!;
      if (segment) segment.text = segment.text.replace(corrected.text, () => sentence);
      before = same?.place;
    }
  }
  return { ...meeting, speechData, changedNotes: [] };
}
