import tokenizer from 'llama-tokenizer-js';
import { Tensor } from 'onnxruntime-node';
import { resample, SAMPLE_RATE } from './decode-sound.ts';
import { BEGINNING, END, SpokenText } from './decoder.ts';
import { encoder } from './encoder.ts';
import { putTerms } from './put-terms.ts';
import { writeDecently } from './write-decently.ts';

/** More tokens than anybody says in a second. */
const MOST_TOKENS = 10;

/** Shortest loop, in tokens, into which the model falls when it can't find the end. Nobody says a part of that length three times. */
const LOOP = 10;

/** Tokens without a loop at their end, in which the model repeats itself; undefined when there is none. */
function cutLoop(tokens: number[]): number[] | undefined {
  for (let length = 1; ; length++) {
    const start = tokens.length - length * (length < LOOP ? Math.max(4, Math.ceil(LOOP / length)) : 3);
    if (start < 0) return undefined;
    const isLoop = tokens.slice(start + length).every((token, index) => token === tokens[start + index]);
    if (isLoop) return tokens.slice(0, start + length);
  }
}

/** A way to understand a stretch of speech. */
interface Reading {
  spoken: SpokenText;
  tokens: number[];
  /** How sure the model is of each token, and of the end. */
  certainties: number[];
  /** The sum of these. */
  sum: number;
  /** Whether it ended in a loop, so that it lacks what was said after that. */
  isCut?: boolean;
}

/** Mean certainty at most of what lacks its end. It isn't clear, so that it is heard once more. */
const CUT = -0.4;

function certaintyOf({ sum, certainties, isCut }: Reading): number {
  const mean = sum / certainties.length;
  return isCut ? Math.min(mean, CUT) : mean;
}

/** Most readings that are followed at a time, and how much less certain than the best one they may be. */
const [MOST_READINGS, LESS_CERTAIN] = [3, 1.2];

/** The tokens of which the model is surest. */
function findLikeliest(certainties: Float32Array): number[] {
  const found: number[] = [];
  let least = Number.NEGATIVE_INFINITY;
  for (let token = 0; token < certainties.length; token++) {
    if (certainties[token]! <= least) continue;
    found.push(token);
    if (found.length <= MOST_READINGS) continue;
    found.sort((a, b) => certainties[b]! - certainties[a]!).pop();
    least = certainties[found.at(-1)!]!;
  }
  return found;
}

/** Tokens of the marks that part sentences, and their parts. */
const MARKS = [',', '.', '?', '!'].flatMap((mark) => tokenizer.encode(mark, false, false));

/**
 * Leaves only the likeliest of the marks that may follow, as sure as all of them together. Their doubts would add up otherwise,
 * and a text without any seem the surest.
 */
function joinMarks(certainties: Float32Array): void {
  const [likeliest, ...others] = MARKS.toSorted((a, b) => certainties[b]! - certainties[a]!);
  certainties[likeliest!] = Math.log(MARKS.reduce((sum, mark) => sum + Math.exp(certainties[mark]!), 0));
  for (const mark of others) certainties[mark] = Number.NEGATIVE_INFINITY;
}

/** What was most probably said. Words that seem likelier than others may turn out to be wrong by those that follow. */
async function hear(sound: Float32Array) {
  const input = new Tensor('float32', sound, [1, sound.length]);
  const { last_hidden_state } = await encoder.run({ input_values: input }, ['last_hidden_state']);
  const heard = last_hidden_state!;
  const most = (sound.length / SAMPLE_RATE) * MOST_TOKENS;
  let open: Reading[] = [{ spoken: new SpokenText(heard), tokens: [], certainties: [], sum: 0 }];
  const whole: Reading[] = [];
  for (let length = 0; length < most && open.length > 0 && whole.length < MOST_READINGS; length++) {
    const next: Reading[] = [];
    for (const { spoken, tokens, certainties, sum } of open) {
      const [sure] = await spoken.add([tokens.at(-1) ?? BEGINNING]);
      joinMarks(sure!);
      for (const token of findLikeliest(sure!)) {
        const own = sure![token]!;
        const longer = { tokens: [...tokens, token], certainties: [...certainties, own] };
        next.push({ spoken, ...longer, sum: sum + own });
      }
    }
    next.sort((a, b) => b.sum - a.sum);
    const least = Math.max(...[next[0]!, ...whole].map(({ sum }) => sum)) - LESS_CERTAIN;
    const likely = next.slice(0, MOST_READINGS).filter(({ sum }) => sum >= least);
    open = [];
    for (const reading of likely) {
      const { spoken, tokens } = reading;
      const isCut = tokens.at(-1) !== END;
      const ended = isCut ? cutLoop(tokens) : tokens.slice(0, -1);
      if (ended) whole.push({ ...reading, tokens: ended, isCut });
      else open.push({ ...reading, spoken: spoken.copy() });
    }
  }
  const [best] = (whole.length > 0 ? whole : open).sort((a, b) => certaintyOf(b) - certaintyOf(a));
  const { tokens, certainties } = best!;
  return { heard, tokens, certainties, certainty: certaintyOf(best!) };
}

/**
 * Mean certainty below which words are invented. English has -0.1, in bad sound -0.4; other languages and several people
 * at once have less than -0.5.
 */
const LEAST_CERTAINTY = -0.5;

/**
 * Mean certainty below which words are guessed: more than a third of them are wrong then, and hardly any turn is right. Above
 * it, one in twenty-five turns is as bad.
 */
const CLEAR = -0.3;

interface Recognised {
  /** Empty when the model can't make the words out, as in another language. */
  text: string;
  /** Whether the words are guessed. */
  isUnclear: boolean;
}

/** How much slower speech is heard again that isn't clear: in a third of it, the words are clear then. */
const SLOWER = 0.94;

/** Words of a stretch of speech, in which some terms are likely. */
export async function recogniseSpeech(sound: Float32Array, terms: string[] = []): Promise<Recognised> {
  let best = await hear(sound);
  // Of another language, a second try would only invent more.
  if (best.certainty < CLEAR && best.certainty >= LEAST_CERTAINTY) {
    const slower = await hear(resample(sound, SAMPLE_RATE * SLOWER));
    if (slower.certainty > best.certainty) best = slower;
  }
  const { heard, tokens, certainties, certainty } = best;
  if (certainty < LEAST_CERTAINTY) return { text: '', isUnclear: true };
  const isUnclear = certainty < CLEAR;
  const areClear = isUnclear ? [] : certainties.map((one) => one >= CLEAR);
  // The model writes some hesitations as several commas.
  const text = writeDecently(tokens, areClear)
    .trim()
    .replace(/,[ ,]*,/g, ',');
  return { text: await putTerms(heard, text, terms), isUnclear };
}
