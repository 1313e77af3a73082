import { hearings } from '../meetings/hearings.ts';
import type { Cut } from '../recordings/cut-recording.ts';
import type { Store } from '../server/store.ts';
import { type Heard, NOTHING_HEARD } from '../transcripts/hear-recording.ts';

/** File of a meeting's recording, finished or growing. */
interface RecordingFile {
  /** Length in seconds. */
  duration: number;
  cut(from: number, to: number): Promise<Pick<Cut, 'fingerprint'> | undefined>;
}

/** Seconds of sound by which a recording is known again, and those after it, in which a file may have ended. */
const [KNOWN, END] = [10, 1];

/** Seconds before the place up to which a recording was heard that are needed to know it again. */
export const NEEDED = KNOWN + END;

async function fingerprintAt({ cut }: RecordingFile, until: number): Promise<string | undefined> {
  // Files tell whole milliseconds. Between two of them, the same packets lie before this in each file.
  const to = Math.floor((until - END) * 1000) / 1000 + 0.0005;
  return to > 0 ? (await cut(Math.max(0, to - KNOWN), to))?.fingerprint : undefined;
}

/** Remembers how far a meeting's recording was heard. */
export async function rememberHeard(
  store: Store,
  meetingId: string,
  file: RecordingFile,
  heard: Heard,
): Promise<void> {
  const lastSound = await fingerprintAt(file, heard.until);
  store.save(hearings, meetingId, { ...heard, duration: file.duration, lastSound });
}

/**
 * What was heard of a recording before, maybe in another file of it: while it was recorded, or before the rest of it came.
 * Where two devices recorded at once, sound has another place in the finished file than it had before.
 */
export async function recallHeard(store: Store, meetingId: string, file: RecordingFile): Promise<Heard> {
  const heard = store.get(hearings, meetingId);
  const isKnown = heard?.lastSound && heard.lastSound === (await fingerprintAt(file, heard.until));
  return isKnown ? heard : NOTHING_HEARD;
}
