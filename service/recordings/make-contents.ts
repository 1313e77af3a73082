import { Conversion, EncodedPacketSink, MPEG_TS, Mp4OutputFormat, Output } from 'mediabunny';
import {
  type Content,
  hasPauses,
  joinParts,
  type MediaPart,
  openFile,
  openPart,
  openTarget,
  withoutPauses,
} from './join-files.ts';
import { type Pieces, piecesOf, type Recorded } from './recorded.ts';
import { splitRecording } from './split-recording.ts';
import { formatOf } from './video-format.ts';

/** What has arrived of a meeting's sound. */
interface Arrived {
  /** What recorders have sent, in its order. Earlier versions appended all of it to one file. */
  recorded: Recorded[];
  uploaded?: Recorded;
}

/** Seconds by which a video may be moved as a whole. */
const MOST_SHIFT = 0.1;

/** Takes an uploaded file as it is, but for a video that can be rewritten in a form that every browser can seek. */
async function readUpload(
  file: Recorded,
  { sound, picture, place = 0 }: MediaPart,
  isRewritten: boolean,
  folder?: string,
): Promise<Content> {
  const input = openFile(file);
  const [duration, contentType] = [await input.computeDuration(), await input.getMimeType()];
  const asItIs = {
    file,
    contentType,
    duration,
    hasPicture: Boolean(picture),
    sides: [],
    spans: [{ place, from: 0, to: duration }],
  };
  if (!picture || !isRewritten) return asItIs;

  const { target, finish } = openTarget(folder);
  const format = formatOf(picture.codec, sound?.codec, { fastStart: false });
  const output = new Output({ format, target });
  // WebM begins at 0, but the sound of some files a moment earlier.
  const copy = { shiftTolerance: MOST_SHIFT };
  const conversion = await Conversion.init({ input, output, copy, showWarnings: false });
  if (!conversion.isValid || conversion.discardedTracks.length > 0) return asItIs;
  await conversion.execute();
  return { ...asItIs, file: finish(), contentType: format.mimeType };
}

/** Whether a file can be joined with others: MP4 holds the pictures of a joined video. */
const isJoinable = ({ picture }: MediaPart) =>
  !picture || new Mp4OutputFormat().getSupportedVideoCodecs().includes(picture.codec);

const haveOneForm = (parts: MediaPart[]): boolean =>
  new Set(parts.flatMap(({ sound }) => sound?.form ?? [])).size < 2;

/**
 * Gives all sounds one form where they differ: browsers, microphones and uploaded files have their own. A sound that nobody can
 * read stays as it is.
 */
async function alignForms(parts: MediaPart[], folder?: string): Promise<MediaPart[]> {
  if (haveOneForm(parts)) return parts;
  // Heavy, and seldom needed.
  const { convertSound } = await import('./convert-sound.ts');
  const aligned: MediaPart[] = [];
  for (const part of parts) {
    const { sound } = part;
    try {
      const isOther = sound && sound.codec !== 'opus';
      const converted = isOther && (await openPart(piecesOf(await convertSound({ ...part, sound }, folder))));
      aligned.push(converted ? { ...part, sound: converted.sound } : part);
    } catch (error) {
      console.warn("A sound can't be converted:", error);
      aligned.push(part);
    }
  }
  return aligned;
}

/** Opens what can be played of the files that have arrived. */
async function openArrived({ recorded, uploaded }: Arrived) {
  const open = async (file: Pieces, place: number): Promise<MediaPart | undefined> => {
    const part = await openPart(file);
    return part && { ...part, place };
  };
  const runs = recorded.flatMap((file, place) =>
    splitRecording(piecesOf(file)).map((run) => open(run, place)),
  );
  return {
    parts: (await Promise.all(runs)).filter((part) => part !== undefined),
    last: uploaded && (await open(piecesOf(uploaded), recorded.length)),
  };
}

/** Whether some sound has to be converted, which takes half a minute for each hour. */
export async function areMixed(arrived: Arrived): Promise<boolean> {
  const { parts, last } = await openArrived(arrived);
  return !haveOneForm(last ? [...parts, last] : parts);
}

/**
 * Makes the finished recording, and after it the files that can't be joined with it. An uploaded file comes after what
 * was recorded, since it ends the meeting, and is always part of the finished recording. It stays as it is where it
 * can't be rewritten, and so do all sounds. What is made lies in the `folder`, or else in memory.
 */
export async function makeContents(
  arrived: Arrived,
  folder?: string,
  seconds?: number,
  canRewrite = true,
): Promise<Content[]> {
  const { uploaded } = arrived;
  let { parts, last } = await openArrived(arrived);
  if (uploaded && !last && parts.length === 0) throw new Error('The uploaded file is no recording.');
  const isFollowing = last && canRewrite && isJoinable(last);
  if (canRewrite) {
    parts = await alignForms(last && isFollowing ? [...parts, last] : parts, folder);
    if (isFollowing) last = parts.pop();
  }
  // A silent video follows any sound.
  const lastForm = last && (last.sound ?? parts[0]?.sound)?.form;
  const before = isFollowing ? parts.filter(({ sound }) => sound?.form === lastForm) : [];
  const contents: (Content | undefined)[] = [];
  if (uploaded && last) {
    // Recorders' files can't be sought before they are rewritten.
    const isRewritten = !last.picture && (last.sound?.codec === 'opus' || (await hasPauses(last)));
    const isJoined = before.length > 0 || (canRewrite && isRewritten);
    contents.push(
      isJoined
        ? await joinParts([...before, last], folder)
        : await readUpload(uploaded, last, canRewrite, folder),
    );
  }
  const others = parts.filter((part) => !before.includes(part));
  for (const group of Map.groupBy(others, ({ sound }) => sound?.form).values()) {
    contents.push(await joinParts(group, folder, seconds));
  }
  return contents.filter((content) => content !== undefined);
}

/** Whether a file can be played from its beginning to its end. */
export async function isRecording(file: Recorded): Promise<boolean> {
  const part = await openPart(piecesOf(file));
  const track = part?.picture?.track ?? part?.sound?.track;
  if (!track) return false;
  try {
    const { input } = track;
    // A broadcast's file tells only on the way whether it is damaged.
    if ((await input.getFormat()) === MPEG_TS) {
      const packets = new EncodedPacketSink(track).packets(undefined, undefined, { metadataOnly: true });
      for await (const _ of packets);
    }
    return (await input.computeDuration()) > 0;
  } catch {
    return false;
  }
}

/** Seconds of a recording's sound, without times in which nothing was recorded; 0 where there is none. */
export async function lengthOfSound(file: Recorded): Promise<number> {
  const { sound } = (await openPart(piecesOf(file))) ?? {};
  if (!sound) return 0;
  let length = 0;
  const packets = new EncodedPacketSink(sound.track).packets(undefined, undefined, { metadataOnly: true });
  for await (const { timestamp, duration } of withoutPauses(packets, sound.config))
    length = timestamp + duration;
  return length;
}
