import tokenizer from 'llama-tokenizer-js';
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { SAMPLE_RATE } from './decode-sound.ts';
import { encoder, modelFile } from './encoder.ts';
import { SESSION_OPTIONS } from './session-options.ts';

/** Tokens that begin and end a text. */
const [BEGINNING, END] = [1, 2];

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

/** What the model remembers of the words before: for each layer a key and a value of both. */
const EMPTY = new Tensor('float32', new Float32Array(), [0, 8, 1, 52]);

const decoder = await InferenceSession.create(modelFile('decoder_model_merged'), SESSION_OPTIONS);
const remembered = decoder.inputNames.filter((name) => name.startsWith('past_key_values'));

/** The likeliest next token, and how sure the model is of it: 0 when there is no doubt, and less with each. */
function choose(chances: Tensor): { token: number; certainty: number } {
  const { data } = chances as { data: Float32Array };
  let token = 0;
  for (let other = 1; other < data.length; other++) if (data[other]! > data[token]!) token = other;
  let sum = 0;
  for (const chance of data) sum += Math.exp(chance - data[token]!);
  return { token, certainty: -Math.log(sum) };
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

/** Words of a stretch of speech. */
export async function recogniseSpeech(sound: Float32Array): Promise<Recognised> {
  const input = new Tensor('float32', sound, [1, sound.length]);
  const { last_hidden_state: heard } = await encoder.run({ input_values: input }, ['last_hidden_state']);
  const memory: Record<string, Tensor> = Object.fromEntries(remembered.map((name) => [name, EMPTY]));
  const tokens: number[] = [];
  let certainty = 0;
  const finish = (whole: number[]): Recognised => {
    const mean = certainty / (tokens.length + 1);
    const text = mean < LEAST_CERTAINTY ? '' : tokenizer.decode(whole, false, false).trim();
    return { text, isUnclear: mean < CLEAR };
  };
  const most = (sound.length / SAMPLE_RATE) * MOST_TOKENS;
  for (let token = BEGINNING; tokens.length < most; tokens.push(token)) {
    const answer = await decoder.run({
      ...memory,
      input_ids: new Tensor('int64', BigInt64Array.of(BigInt(token)), [1, 1]),
      encoder_hidden_states: heard!,
      use_cache_branch: new Tensor('bool', [tokens.length > 0], [1]),
    });
    const next = choose(answer.logits!);
    token = next.token;
    certainty += next.certainty;
    const whole = token === END ? tokens : cutLoop(tokens);
    if (whole) return finish(whole);
    for (const name of remembered) {
      // What it remembers of the sound is complete after the first token.
      const isNew = tokens.length === 0 || name.includes('decoder');
      if (isNew) memory[name] = answer[name.replace('past_key_values', 'present')]!;
    }
  }
  return finish(tokens);
}
