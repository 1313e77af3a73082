import decode from 'audio-decode';
import { isOutOfMemory } from '../server/out-of-memory.ts';

// The decoder of AAC (M4A, MP4) is under the GPL-2.0, as no other could be had: whoever passes the service on passes it on
// under the GPL, or leaves `@audio/decode-aac` out, too. `overrides` in package.json leaves out decoders under the GPL and
// LGPL for sound that nobody uploads: AC-3, DTS and WMA.

/** Samples per second that the models take. */
export const SAMPLE_RATE = 16_000;

/** Samples on each side that count for a new one. More let through less of the tones that are too high to keep. */
const REACH = 8;

/** Places between two samples for which weights are computed. */
const PLACES = 64;

/** Weights of the samples around a place that lies `shift` after one of them, in a sound with `ratio` times too many. */
function weightsAt(shift: number, ratio: number): Float32Array {
  const width = Math.ceil(REACH * ratio);
  const weights = Float32Array.from({ length: 2 * width }, (_, index) => {
    const distance = (index - width + 1 - shift) / ratio;
    if (Math.abs(distance) >= REACH) return 0;
    const wave = distance === 0 ? 1 : Math.sin(Math.PI * distance) / (Math.PI * distance);
    return wave * Math.cos((Math.PI * distance) / (2 * REACH)) ** 2;
  });
  const sum = weights.reduce((total, weight) => total + weight, 0);
  return weights.map((weight) => weight / sum);
}

/** The same sound with as many samples per second as the models take. */
export function resample(sound: Float32Array, rate: number): Float32Array {
  if (rate === SAMPLE_RATE) return sound;
  const ratio = Math.max(1, rate / SAMPLE_RATE);
  const table = Array.from({ length: PLACES }, (_, index) => weightsAt(index / PLACES, ratio));
  const width = table[0]!.length / 2;
  const result = new Float32Array(Math.floor((sound.length * SAMPLE_RATE) / rate));
  for (let index = 0; index < result.length; index++) {
    const place = (index * rate) / SAMPLE_RATE;
    const weights = table[Math.floor((place % 1) * PLACES)]!;
    const first = Math.floor(place) - width + 1;
    const last = Math.min(weights.length, sound.length - first);
    for (let offset = Math.max(0, -first); offset < last; offset++) {
      result[index]! += weights[offset]! * sound[first + offset]!;
    }
  }
  return result;
}

export const loudnessOf = (sound: Float32Array) => sound.reduce((sum, sample) => sum + sample * sample, 0);

function mixChannels([first = new Float32Array(), ...others]: Float32Array[]): Float32Array {
  if (others.length === 0) return first;
  const mixed = first.map((sample, index) => {
    let sum = sample;
    for (const channel of others) sum += channel[index]!;
    return sum / (others.length + 1);
  });
  // Channels that are each other's opposite would leave nothing.
  return loudnessOf(mixed) < loudnessOf(first) / 100 ? first : mixed;
}

/** Longest sound in seconds that is taken from a piece of a recording. Damaged files hold hours of it in a minute. */
const LONGEST = 90;

/** How much softer the difference of two channels is that hold the same sound. */
const SAME = 0.01;

const areSame = (left: Float32Array, right: Float32Array): boolean =>
  loudnessOf(left.map((sample, index) => sample - right[index]!)) <= loudnessOf(left) * SAME;

/** Failure that lies in a file: it is damaged, or of a form that nothing here knows. */
export class DamagedSound extends Error {}

async function decodeFile(file: Uint8Array) {
  try {
    return await decode(file);
  } catch (error) {
    throw isOutOfMemory(error) ? error : new DamagedSound(String(error));
  }
}

/**
 * Sound of a file in the form that the models take: one channel of 16,000 samples per second, or two for the sides of a
 * call, unless both hold the same.
 */
export async function decodeSound(
  file: Uint8Array,
  hasSides = false,
): Promise<[sound: Float32Array, other?: Float32Array]> {
  const { channelData, sampleRate } = await decodeFile(file);
  const channels = channelData.map((channel) => channel.subarray(0, LONGEST * sampleRate));
  const [left, right] = channels;
  if (hasSides && left && right && !areSame(left, right)) {
    return [resample(left, sampleRate), resample(right, sampleRate)];
  }
  return [resample(mixChannels(channels), sampleRate)];
}
