import { EncodedPacketSink } from 'mediabunny';
import { type Content, openFile } from './join-files.ts';
import { makeContents } from './make-contents.ts';
import { piecesOf } from './recorded.ts';
import { beginningOf, FIRST_SOUND, splitRecording } from './split-recording.ts';

/** Sound of a growing recording from a place on. */
interface Rest extends Content {
  /** Place near its middle from which the recording can be read the next time. */
  middle: {
    /** Bytes and seconds before it. */
    bytes: number;
    seconds: number;
    /** Beginning of the file to which it belongs. */
    head: Uint8Array<ArrayBuffer>;
  };
}

/** Times at which the packets of a file begin. */
async function timesOf({ file }: Content): Promise<number[]> {
  const times: number[] = [];
  const track = await openFile(file).getPrimaryAudioTrack();
  if (!track) return times;
  const packets = new EncodedPacketSink(track).packets(undefined, undefined, { metadataOnly: true });
  for await (const { timestamp } of packets) times.push(timestamp);
  return times;
}

/**
 * Reads what recorders have appended, from a place on that follows the file's `head`. It becomes what it will be in the
 * finished recording. Undefined where there is too little yet, and for recorders whose files can't be read in parts.
 */
export async function readGrowing(recorded: Uint8Array): Promise<Rest | undefined> {
  const appended = Buffer.from(recorded.buffer, recorded.byteOffset, recorded.length);
  const middle = appended.indexOf(FIRST_SOUND, appended.length / 2, 'latin1');
  if (middle < 0) return undefined;
  const start = appended.subarray(0, middle);
  const [[whole], [before]] = [
    await makeContents({ recorded: [appended] }, undefined, 0, false),
    await makeContents({ recorded: [start] }, undefined, 0, false),
  ];
  if (!whole || !before) return undefined;
  const seconds = (await timesOf(whole))[(await timesOf(before)).length];
  const file = splitRecording(piecesOf(start)).at(-1);
  if (seconds === undefined || !file) return undefined;
  const head = Uint8Array.from(beginningOf(file));
  return { ...whole, middle: { bytes: middle, seconds, head } };
}
