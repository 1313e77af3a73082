import { isText } from 'domhandler';
import { DomUtils } from 'htmlparser2';
import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { parseHtml, plainText, splitSentences, toHtml } from '../../texts/html.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import type { TeamTexts } from './passages.ts';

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
  const shared = [...one].filter((pair) => other.has(pair)).length;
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

/** Sentence that was heard, with its place among all and that of its line in the transcript. */
interface Sentence {
  place: number;
  line: number;
  text: string;
  bare: string;
}

/** Most sentences with a word that still tells them apart, and most that are compared letter by letter. */
const [MOST_WITH_WORD, MOST_COMPARED] = [300, 30];

/** The sentences of a talk, by their words, so that one is found as fast in a long talk as in a short one. */
class Heard {
  readonly #sentences: Sentence[];
  readonly #byWord = new Map<string, Sentence[]>();

  constructor(speech: TranscriptSegment[]) {
    this.#sentences = speech
      .flatMap((segment, line) =>
        (wasSaid(segment) ? splitSentences(segment.text) : []).map((text) => ({
          line,
          text,
          bare: bare(text),
        })),
      )
      .map((sentence, place) => ({ ...sentence, place }));
    for (const sentence of this.#sentences)
      for (const word of new Set(sentence.bare.split(' '))) {
        const known = this.#byWord.get(word);
        if (known) known.push(sentence);
        else this.#byWord.set(word, [sentence]);
      }
  }

  /** Sentence that ends with these bare words. Notes leave out the fillers before them. */
  find = (words: string) =>
    this.#byWord.get(words.split(' ').at(-1)!)?.find((sentence) => sentence.bare.endsWith(words));

  /** Sentences that share the most words with others. */
  #findKin(words: string): Sentence[] {
    const shared = new Map<Sentence, number>();
    for (const word of words.split(' ')) {
      const known = this.#byWord.get(word) ?? [];
      if (known.length > MOST_WITH_WORD) continue;
      for (const sentence of known) shared.set(sentence, (shared.get(sentence) ?? 0) + 1);
    }
    const best = [...shared].sort(([, a], [, b]) => b - a).slice(0, MOST_COMPARED);
    return best.map(([sentence]) => sentence);
  }

  /** Sentence that was corrected: one that is much like it, or somewhat like it and stands where it stood, behind another. */
  findCorrected(words: string, before?: Sentence): Sentence | undefined {
    const pairs = pairsOf(words);
    const next = before ? this.#sentences.slice(before.place + 1, before.place + 3) : [];
    const [best] = [...next, ...this.#findKin(words)]
      .map((sentence) => {
        const least = next.includes(sentence) ? LEAST_ALIKE_IN_PLACE : LEAST_ALIKE;
        return { sentence, lead: likeness(pairs, pairsOf(sentence.bare)) - least };
      })
      .sort((a, b) => b.lead - a.lead);
    return best && best.lead > 0 ? best.sentence : undefined;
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
    let before: Sentence | undefined;
    for (const sentence of sentences) {
      const words = bare(sentence);
      const same = heard.find(words);
      const corrected = same || left-- <= 0 ? undefined : heard.findCorrected(words, before);
      const segment = corrected && speechData[corrected.line]!;
      if (segment) segment.text = segment.text.replace(corrected.text, () => sentence);
      before = same;
    }
  }
  return { ...meeting, speechData, changedNotes: [] };
}
