import {
  ALL_FORMATS,
  BlobSource,
  BufferTarget,
  Conversion,
  Input,
  MkvOutputFormat,
  Output,
  WebMOutputFormat,
} from 'mediabunny';

const openFile = (file: File) => new Input({ formats: ALL_FORMATS, source: new BlobSource(file) });

/** Whether a file holds sound or pictures that can be played. */
export async function isRecording(file: File): Promise<boolean> {
  using input = openFile(file);
  try {
    const codecs = await Promise.all((await input.getTracks()).map((track) => track.getCodec()));
    return codecs.some(Boolean);
  } catch {
    return false;
  }
}

const BITS_PER_SECOND = 64_000;

/**
 * Gives a file the form of sound that the recorder makes, so that it can be joined with a recording. Pictures stay as
 * they are. Returns the file itself when its sound has that form, or when the browser can't convert it.
 */
export async function convertSound(
  file: File,
  signal: AbortSignal,
  onProgress: (share: number) => void,
): Promise<File> {
  using input = openFile(file);
  const sound = await input.getPrimaryAudioTrack();
  if (!sound || (await sound.getCodec()) === 'opus') return file;
  const hasPicture = (await input.getPrimaryVideoTrack()) !== null;
  const [format, type] = hasPicture
    ? [new MkvOutputFormat(), 'video/x-matroska']
    : [new WebMOutputFormat(), 'audio/webm'];
  const target = new BufferTarget();
  const conversion = await Conversion.init({
    input,
    output: new Output({ format, target }),
    audio: {
      codec: 'opus',
      bitrate: BITS_PER_SECOND,
      sampleRate: 48_000,
      numberOfChannels: Math.min(await sound.getNumberOfChannels(), 2),
    },
    showWarnings: false,
  });
  if (!conversion.isValid || conversion.discardedTracks.length > 0) return file;
  // Reported with each packet, which would draw the page thousands of times.
  let percent = 0;
  conversion.onProgress = (share) => {
    if (share * 100 < percent + 1) return;
    percent = Math.floor(share * 100);
    onProgress(share);
  };
  signal.throwIfAborted();
  signal.addEventListener('abort', () => conversion.cancel());
  await conversion.execute();
  return new File([target.buffer!], file.name, { type });
}
