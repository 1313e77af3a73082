import { fileURLToPath } from 'node:url';
import tokenizer from 'llama-tokenizer-js';
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { SAMPLE_RATE } from './decode-sound.ts';
import { SESSION_OPTIONS } from './session-options.ts';

// The model "Moonshine base" for English, of which the package's own code runs in browsers alone.
const PACKAGE = import.meta.resolve('@usefulsensors/moonshine-js');

const open = (name: string) =>
  InferenceSession.create(
    fileURLToPath(new URL(`model/base/quantized/${name}.onnx`, PACKAGE)),
    SESSION_OPTIONS,
  );

/** Tokens that begin and end a text. */
const [BEGINNING, END] = [1, 2];

/** More tokens than anybody says in a second. So many are a loop, in which the model repeats itself. */
const MOST_TOKENS = 10;

/** What the model remembers of the words before: for each layer a key and a value of both. */
const EMPTY = new Tensor('float32', new Float32Array(), [0, 8, 1, 52]);

const encoder = await open('encoder_model');
const decoder = await open('decoder_model_merged');
const remembered = decoder.inputNames.filter((name) => name.startsWith('past_key_values'));

function likeliest(chances: Tensor): number {
  const { data } = chances as { data: Float32Array };
  let best = 0;
  for (let token = 1; token < data.length; token++) if (data[token]! > data[best]!) best = token;
  return best;
}

/** Words of a stretch of speech; empty when the model makes none out. */
export async function recogniseSpeech(sound: Float32Array): Promise<string> {
  const input = new Tensor('float32', sound, [1, sound.length]);
  const { last_hidden_state: heard } = await encoder.run({ input_values: input });
  const memory: Record<string, Tensor> = Object.fromEntries(remembered.map((name) => [name, EMPTY]));
  const tokens: number[] = [];
  const most = (sound.length / SAMPLE_RATE) * MOST_TOKENS;
  for (let token = BEGINNING; tokens.length < most; tokens.push(token)) {
    const answer = await decoder.run({
      ...memory,
      input_ids: new Tensor('int64', BigInt64Array.of(BigInt(token)), [1, 1]),
      encoder_hidden_states: heard!,
      use_cache_branch: new Tensor('bool', [tokens.length > 0], [1]),
    });
    token = likeliest(answer.logits!);
    if (token === END) return tokenizer.decode(tokens, false, false).trim();
    for (const name of remembered) {
      // What it remembers of the sound is complete after the first token.
      const isNew = tokens.length === 0 || name.includes('decoder');
      if (isNew) memory[name] = answer[name.replace('past_key_values', 'present')]!;
    }
  }
  return '';
}
