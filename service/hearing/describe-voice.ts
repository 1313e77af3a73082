import { Tensor } from 'onnxruntime-node';
import { encoder, VOICE_LAYERS } from './encoder.ts';
import { addVoice, readNumbers, SIZE, type Voice } from './voices.ts';

// Speaker embeddings.

/** How much each number of the speech model tells about a voice; `voice-matrix/learn.ts` found it out. */
const MATRIX = readNumbers('voices.bin', SIZE);

/** Mean and spread over time of each number that a layer gives. */
function summarise({ data, dims }: Tensor): number[] {
  const values = data as Float32Array;
  const [, length = 1, width = 0] = dims;
  const columns = Array.from({ length: width }, (_, column) => {
    let [sum, squares] = [0, 0];
    for (let place = column; place < values.length; place += width) {
      sum += values[place]!;
      squares += values[place]! ** 2;
    }
    const mean = sum / length;
    return [mean, Math.sqrt(Math.max(0, squares / length - mean ** 2))] as const;
  });
  return [...columns.map(([mean]) => mean), ...columns.map(([, spread]) => spread)];
}

/** All that the first layers of the speech model give for a piece of speech. */
export async function describeSound(sound: Float32Array): Promise<number[]> {
  const input = new Tensor('float32', sound, [1, sound.length]);
  const layers = await encoder.run({ input_values: input }, VOICE_LAYERS);
  return VOICE_LAYERS.flatMap((name) => summarise(layers[name]!));
}

/** Numbers that are alike wherever the same person speaks, whatever is said. */
export async function describeVoice(sound: Float32Array): Promise<Voice> {
  const voice = new Float32Array(SIZE);
  for (const [row, feature] of (await describeSound(sound)).entries()) addVoice(voice, MATRIX[row]!, feature);
  return voice;
}
