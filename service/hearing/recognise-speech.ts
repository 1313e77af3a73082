import { Tensor } from 'onnxruntime-node';
import { SAMPLE_RATE } from './decode-sound.ts';
import { BEGINNING, certaintyOf, END, SpokenText } from './decoder.ts';
import { encoder } from './encoder.ts';
import { putTerms } from './put-terms.ts';
import { writeDecently } from './write-decently.ts';

/** More tokens than anybody says in a second. */
const MOST_TOKENS = 10;

/** Longest part that the model repeats when it can't find the end, and length of the loop by then, in tokens. */
const [LONGEST_PART, LOOP] = [12, 10];

/** Tokens without a loop at their end, in which the model repeats itself; undefined when there is none. */
function cutLoop(tokens: number[]): number[] | undefined {
  for (let length = 1; length <= LONGEST_PART; length++) {
    const start = tokens.length - length * Math.max(4, Math.ceil(LOOP / length));
    if (start < 0) return undefined;
    const isLoop = tokens.slice(start + length).every((token, index) => token === tokens[start + index]);
    if (isLoop) return tokens.slice(0, start + length);
  }
  return undefined;
}

/** The likeliest next token. */
function choose(chances: Float32Array): number {
  let token = 0;
  for (let other = 1; other < chances.length; other++) if (chances[other]! > chances[token]!) token = other;
  return token;
}

/**
 * Mean certainty below which words are invented. English has -0.1, in bad sound -0.4; other languages and several people
 * at once have less than -0.75.
 */
const LEAST_CERTAINTY = -0.65;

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

/** Words of a stretch of speech, in which some terms are likely. */
export async function recogniseSpeech(sound: Float32Array, terms: string[] = []): Promise<Recognised> {
  const input = new Tensor('float32', sound, [1, sound.length]);
  const { last_hidden_state: heard } = await encoder.run({ input_values: input }, ['last_hidden_state']);
  const spoken = new SpokenText(heard!);
  const tokens: number[] = [];
  const certainties: number[] = [];
  const most = (sound.length / SAMPLE_RATE) * MOST_TOKENS;
  let whole: number[] | undefined;
  for (let token = BEGINNING; !whole && tokens.length < most; ) {
    const [chances] = await spoken.add([token]);
    token = choose(chances!);
    certainties.push(certaintyOf(token, chances!));
    if (token === END) whole = tokens;
    else tokens.push(token);
    whole ??= cutLoop(tokens);
  }
  const certainty = certainties.reduce((sum, one) => sum + one, 0) / certainties.length;
  if (certainty < LEAST_CERTAINTY) return { text: '', isUnclear: true };
  const isUnclear = certainty < CLEAR;
  const areClear = isUnclear ? [] : certainties.map((one) => one >= CLEAR);
  // The model writes some hesitations as several commas.
  const text = writeDecently(whole ?? tokens, areClear)
    .trim()
    .replace(/,[ ,]*,/g, ',');
  return { text: await putTerms(heard!, text, terms), isUnclear };
}
