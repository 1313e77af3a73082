const SAMPLE_RATE = 16_000;
const HEADER_BYTES = 44;
const BYTES_PER_SAMPLE = 2;

/** Encodes samples as a WAV file with one channel and 16 bits per sample. */
export function encodeWav(samples: Float32Array, sampleRate: number): ArrayBuffer {
  const dataSize = samples.length * BYTES_PER_SAMPLE;
  const file = new DataView(new ArrayBuffer(HEADER_BYTES + dataSize));
  const writeText = (offset: number, text: string) => {
    for (let index = 0; index < text.length; index++) file.setUint8(offset + index, text.charCodeAt(index));
  };
  writeText(0, 'RIFF');
  file.setUint32(4, HEADER_BYTES - 8 + dataSize, true);
  writeText(8, 'WAVEfmt ');
  file.setUint32(16, 16, true);
  file.setUint16(20, 1, true);
  file.setUint16(22, 1, true);
  file.setUint32(24, sampleRate, true);
  file.setUint32(28, sampleRate * BYTES_PER_SAMPLE, true);
  file.setUint16(32, BYTES_PER_SAMPLE, true);
  file.setUint16(34, 8 * BYTES_PER_SAMPLE, true);
  writeText(36, 'data');
  file.setUint32(40, dataSize, true);
  for (const [index, sample] of samples.entries()) {
    const clamped = Math.max(-1, Math.min(1, sample));
    file.setInt16(HEADER_BYTES + index * BYTES_PER_SAMPLE, clamped * 32_767, true);
  }
  return file.buffer;
}

/** Converts any recording that the browser can play into a small WAV file. */
export async function blobToWav(recording: Blob): Promise<Blob> {
  const decoder = new OfflineAudioContext(1, 1, SAMPLE_RATE);
  const sound = await decoder.decodeAudioData(await recording.arrayBuffer());
  const mixer = new OfflineAudioContext(1, Math.ceil(sound.duration * SAMPLE_RATE), SAMPLE_RATE);
  const source = new AudioBufferSourceNode(mixer, { buffer: sound });
  source.connect(mixer.destination);
  source.start();
  const mixed = await mixer.startRendering();
  return new Blob([encodeWav(mixed.getChannelData(0), SAMPLE_RATE)], { type: 'audio/wav' });
}
