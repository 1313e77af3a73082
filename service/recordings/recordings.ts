import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { fileEnding } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import { kind, type Store } from '../server/store.ts';

/** The one file of a meeting that players, transcripts and snippets work with. */
export interface FinishedRecording {
  /** Its name in `service.files`. ".mp4" is in it only when it shows a picture: so the player tells video. */
  name: string;
  contentType: string;
  /** Seconds. */
  duration: number;
  /** Whether it is the sample talk, in place of what a bot or a call would have recorded. */
  isSample?: boolean;
  /** How many bytes had been appended and uploaded when it was made; more may come after the meeting's end. */
  appended?: number;
  uploaded?: number;
  /** How much of the meeting was heard and discarded before this was recorded, in seconds. */
  follows?: number;
  /** It was there to stay when the meeting had been processed. A later preference to discard recordings doesn't touch it. */
  isToStay?: boolean;
  /** What was recorded as well but can't stand in the same file; each is an attachment of the meeting. */
  others?: { $id: string; contentType: string }[];
}

export const showsPicture = ({ name }: Pick<FinishedRecording, 'name'>): boolean => name.endsWith('.mp4');

/** The finished recording of a meeting, which players can seek; the id is the meeting's. */
export const recordings = kind<FinishedRecording>('recordings');

/** Meetings whose sound was discarded once it had been worked on; the id is the meeting's. */
export const discardedRecordings = kind<object>('discarded-recordings');

/** Holds all that was recorded of a meeting, and what was made of it to be played. */
export const recordingFolder = (meetingId: string) => `recordings/${meetingId}`;

/** Where the interface puts a meeting's sound: appended while it is recorded, or stored as one file. */
export function recordingName(meetingId: string, source: 'local' | 'upload'): string {
  return `${recordingFolder(meetingId)}/${source}`;
}

/** Only a meeting that has not ended can be fed. */
export function refuseEnded(meeting: Meeting): void {
  if (!isLive(meeting)) throw new Refusal(409, 'meeting_not_live');
}

/** What was discarded can't be added to any more, nor played. What still arrives is a recording of its own. */
export function refuseDiscarded(store: Store, meetingId: string): void {
  if (store.get(discardedRecordings, meetingId)) throw new Refusal(404, 'recording_discarded');
}

/** Longer than anybody works with one meeting's page. */
export const PLAYING_MS = 12 * 3_600_000;

/** The address from which a player reads the finished recording. */
export function playingAddress({ meeting, store, files }: MeetingContext): string {
  const recording = store.get(recordings, meeting.$id);
  if (!recording) {
    refuseDiscarded(store, meeting.$id);
    throw new Refusal(404, 'recording_not_found');
  }
  // A browser that opens the address saves the recording under this name. Players look for ".mp4" in all of it.
  const title = showsPicture(recording) ? meeting.description : meeting.description.replaceAll('.mp4', '');
  const download = title + fileEnding(recording.contentType);
  return files.address(recording.name, 'read', { lifetimeMs: PLAYING_MS, download });
}
