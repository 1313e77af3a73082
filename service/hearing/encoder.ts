import { readFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';
import { InferenceSession } from 'onnxruntime-node';
import { SESSION_OPTIONS } from './session-options.ts';

// The model "Moonshine base" for English, of which the package's own code runs in browsers alone: `overrides` in package.json
// leaves out the runtime for that. Version 0.1.12 of the package is the last one that brings the model along.
const PACKAGE = import.meta.resolve('@usefulsensors/moonshine-js');

/** File of a part of the speech model. */
export const modelFile = (name: string): string =>
  fileURLToPath(new URL(`model/base/quantized/${name}.onnx`, PACKAGE));

/** Results of the first two layers. They still tell voices apart, where later ones know words alone. */
export const VOICE_LAYERS = ['/layers.0/Add_1_output_0', '/layers.1/Add_1_output_0'];

const varint = (number: number): number[] =>
  number > 127 ? [(number & 127) | 128, ...varint(number >> 7)] : [number];

/** Field of a Protocol Buffers message. */
const field = (id: number, content: Uint8Array) =>
  Buffer.concat([Buffer.from([...varint((id << 3) | 2), ...varint(content.length)]), content]);

/** Makes the model give out what it computes anyway: a field that is appended to the file joins its graph's outputs. */
function addOutputs(model: Uint8Array, names: string[]): Uint8Array {
  const outputs = names.map((name) => field(12, field(1, Buffer.from(name))));
  return Buffer.concat([model, field(7, Buffer.concat(outputs))]);
}

/** Part of the speech model that hears; the other one finds words for it. */
export const encoder = await InferenceSession.create(
  addOutputs(readFileSync(modelFile('encoder_model')), VOICE_LAYERS),
  SESSION_OPTIONS,
);
