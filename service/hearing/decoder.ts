import { InferenceSession, Tensor } from 'onnxruntime-node';
import { modelFile } from './encoder.ts';
import { SESSION_OPTIONS } from './session-options.ts';

/** Tokens that begin and end a text. */
export const [BEGINNING, END] = [1, 2];

/** What the model remembers of the words before: for each layer a key and a value of both. */
const EMPTY = new Tensor('float32', new Float32Array(), [0, 8, 1, 52]);

const decoder = await InferenceSession.create(modelFile('decoder_model_merged'), SESSION_OPTIONS);
const remembered = decoder.inputNames.filter((name) => name.startsWith('past_key_values'));

function toCertainties(outputs: Float32Array): Float32Array {
  let sum = 0;
  for (const output of outputs) sum += Math.exp(output);
  const all = Math.log(sum);
  return outputs.map((output) => output - all);
}

/** Text that is being found for a stretch of speech, word by word. */
export class SpokenText {
  #heard: Tensor;
  #memory: Record<string, Tensor> = Object.fromEntries(remembered.map((name) => [name, EMPTY]));
  #isBegun = false;

  constructor(heard: Tensor) {
    this.#heard = heard;
  }

  /** The same words, to go on with in another way. */
  copy(): SpokenText {
    const other = new SpokenText(this.#heard);
    other.#memory = { ...this.#memory };
    other.#isBegun = this.#isBegun;
    return other;
  }

  /**
   * Goes on with some tokens. Tells how sure the model is of each one that may follow them: 0 when there is no doubt, and less
   * with each.
   */
  async add(tokens: number[]): Promise<Float32Array[]> {
    const answer = await decoder.run({
      ...this.#memory,
      input_ids: new Tensor('int64', BigInt64Array.from(tokens, BigInt), [1, tokens.length]),
      encoder_hidden_states: this.#heard,
      use_cache_branch: new Tensor('bool', [this.#isBegun], [1]),
    });
    for (const name of remembered) {
      // What it remembers of the sound is complete after the first time.
      const isNew = !this.#isBegun || name.includes('decoder');
      if (isNew) this.#memory[name] = answer[name.replace('past_key_values', 'present')]!;
    }
    this.#isBegun = true;
    const data = answer.logits!.data as Float32Array;
    const size = data.length / tokens.length;
    return tokens.map((_, index) => toCertainties(data.subarray(index * size, (index + 1) * size)));
  }
}
