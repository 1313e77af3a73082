import { ALL_FORMATS, BlobSource, Input } from 'mediabunny';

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
