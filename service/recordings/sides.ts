import { CHANNELS, GAIN, TWICE_AS_LOUD } from '../../src/audio/sides.ts';

/** Stretch of a recording in which two sides stand apart, in seconds. */
export interface Sides {
  from: number;
  to: number;
}

function headOf({ description }: AudioDecoderConfig): DataView<ArrayBuffer> | undefined {
  if (!description || description.byteLength < GAIN + 2) return undefined;
  const bytes = ArrayBuffer.isView(description)
    ? new Uint8Array(description.buffer, description.byteOffset, description.byteLength)
    : new Uint8Array(description);
  return new DataView(Uint8Array.from(bytes).buffer);
}

/** Whether sound that was recorded or uploaded has two sides: the member left, everybody else right. */
export const hasSides = (config: AudioDecoderConfig): boolean =>
  config.codec === 'opus' &&
  config.numberOfChannels === 1 &&
  headOf(config)?.getInt16(GAIN, true) === TWICE_AS_LOUD;

/** Has decoders give as many channels, each as loud as it was recorded. One joins what stands apart in two. */
export function withChannels(config: AudioDecoderConfig, numberOfChannels: number): AudioDecoderConfig {
  const head = headOf(config);
  head?.setUint8(CHANNELS, numberOfChannels);
  head?.setInt16(GAIN, 0, true);
  return { ...config, numberOfChannels, description: head?.buffer };
}
