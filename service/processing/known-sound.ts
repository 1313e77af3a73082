import { hearNew, type Recording } from '../hearing/listen.ts';
import { hearings } from '../meetings/hearings.ts';
import type { Cut } from '../recordings/cut-recording.ts';
import type { FinishedRecording } from '../recordings/recordings.ts';
import { kind, type Store } from '../server/store.ts';
import { type Heard, NOTHING_HEARD } from '../transcripts/hear-recording.ts';

/** File of a meeting's recording, finished or growing. */
interface RecordingFile {
  /** Length in seconds. */
  duration: number;
  cut(from: number, to: number): Promise<Pick<Cut, 'fingerprint'> | undefined>;
}

/** Seconds of sound by which a recording is known again, and those after it, in which a file may have ended. */
const [KNOWN, END] = [10, 1];

/** Least seconds that are worth to be heard. */
const LEAST = 0.1;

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

const isKnown = async (file: RecordingFile, { until, lastSound }: Heard & { lastSound?: string }) =>
  lastSound !== undefined && lastSound === (await fingerprintAt(file, until));

/** What was heard of a recording before, maybe in another file of it, as before the rest of it came. */
export async function recallHeard(store: Store, meetingId: string, file: RecordingFile): Promise<Heard> {
  const heard = store.get(hearings, meetingId);
  return heard && (await isKnown(file, heard)) ? heard : NOTHING_HEARD;
}

/** Sounds of meetings as far as they were heard: each on its own, since several may grow at once. */
const heardSounds = kind<Heard & { meetingId: string; lastSound?: string }>('heard-sounds', {
  isOfMeeting: true,
});

/** Forgets what was heard of each sound, once no more will come of the meeting. */
export function forgetSounds(store: Store, meetingId: string): void {
  for (const { $id } of store.find(heardSounds, { meetingId })) store.remove(heardSounds, $id);
}

/** Sound of one run or call, in its own file or as a part of the finished recording. */
interface Sound extends Recording {
  cut(from: number, to: number): Promise<(Cut & { bytes: Uint8Array }) | undefined>;
  meetingId: string;
  id: string;
}

/** What was heard of a sound before, in this file of it or another. */
export async function recallSound(store: Store, sound: Sound): Promise<Heard> {
  const heard = store.get(heardSounds, `${sound.meetingId} ${sound.id}`);
  return heard && (await isKnown(sound, heard)) ? heard : NOTHING_HEARD;
}

/** Hears what is new of a sound. `keep` gets what was heard up to the end of each piece. */
export async function hearSound(
  store: Store,
  sound: Sound,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
  const { meetingId, id } = sound;
  // Times are rounded.
  if (heard.until > sound.duration - LEAST) return heard;
  return hearNew(sound, heard, async (now) => {
    store.save(heardSounds, `${meetingId} ${id}`, {
      ...now,
      meetingId,
      lastSound: await fingerprintAt(sound, now.until),
    });
    await keep(now);
  });
}

/** What was heard of sounds that follow each other, each of which begins at a second of the recording. */
function joinHeard(parts: { from: number; heard: Heard }[]): Heard {
  const all = parts.map(({ heard }) => heard);
  const move = <Timed extends { start: number; end: number }>(from: number, timed: Timed[] = []) =>
    timed.map((one) => ({
      ...one,
      start: one.start + Math.round(from * 1000),
      end: one.end + Math.round(from * 1000),
    }));
  const last = parts.at(-1);
  return {
    ...NOTHING_HEARD,
    lines: parts.flatMap(({ from, heard }) => move(from, heard.lines)),
    turns: parts.flatMap(({ from, heard }) => move(from, heard.turns)),
    isUnclear: all.some(({ isUnclear }) => isUnclear),
    isPhoneCall: all.some(({ isPhoneCall }) => isPhoneCall),
    until: last ? last.from + last.heard.until : 0,
  };
}

/**
 * Hears the rest of all sounds in a finished recording, each from where it was left. `keep` gets what was heard up to then from the
 * beginning on.
 */
export async function hearSounds(
  store: Store,
  { cut, sounds, ...recording }: Omit<Sound, 'id'> & { sounds: NonNullable<FinishedRecording['sounds']> },
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
  const parts: { from: number; heard: Heard }[] = [];
  for (const { id, from, to } of sounds) {
    const sound: Sound = {
      ...recording,
      id,
      duration: to - from,
      cut: async (start, end) => {
        const piece = await cut(from + start, from + end);
        return piece && { ...piece, to: piece.to - from };
      },
    };
    const before = await recallSound(store, sound);
    const keepAll = (heard: Heard) => keep(joinHeard([...parts, { from, heard }]));
    parts.push({ from, heard: await hearSound(store, sound, before, keepAll) });
  }
  const whole = { ...joinHeard(parts), until: recording.duration };
  await keep(whole);
  return whole;
}
