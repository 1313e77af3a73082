import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { begunUploads } from '../meetings/feeding-sources.ts';
import type { MeetingContext } from '../meetings/meeting-access.ts';
import { nameOfMeeting } from '../meetings/meetings.ts';
import { fileEnding } from '../server/files.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import type { Sides } from './sides.ts';

/** Finished file of a meeting, with which players, transcripts and snippets work. */
export interface FinishedRecording {
  /** Name in `service.files`. Only a name with ".mp4" is a video, by which the player knows it. */
  name: string;
  contentType: string;
  /** Length in seconds. */
  duration: number;
  sides?: Sides[];
  /** Where what has arrived stands in it, in seconds, by the ids of runs and calls. */
  sounds?: { id: string; from: number; to: number }[];
  /** Whether it is the sample talk, in place of what a bot or a conference call would have recorded. */
  isSample?: boolean;
  /** Bytes that had arrived from each source when it was made; more may come after the meeting's end. */
  appended?: number;
  recorded?: number;
  uploaded?: number;
  /** Length, in seconds, of the meeting's earlier sound, which was heard and discarded. */
  follows?: number;
  /** Whether it outlived the meeting's processing. A later preference to discard recordings doesn't touch it then. */
  isToStay?: boolean;
  /** Recordings that can't stand in the same file; each is an attachment of the meeting. */
  others?: { $id: string; contentType: string }[];
}

export const showsPicture = ({ name }: Pick<FinishedRecording, 'name'>): boolean => name.endsWith('.mp4');

/** Finished recordings by the ids of their meetings. */
export const recordings = kind<FinishedRecording>('recordings', { isOfMeeting: true });

/** Marks, by the ids of their meetings, of recordings that were discarded once they had been worked on. */
export const discardedRecordings = kind<{
  /** Length of what was heard. */
  seconds: number;
}>('discarded-recordings', { isOfMeeting: true });

/** Folder with the folders of meetings' recordings. */
export const RECORDINGS = 'recordings';

/** Folder of a meeting's recorded and finished files. */
export const recordingFolder = (meetingId: string) => `${RECORDINGS}/${meetingId}`;

/** Name of a finished file, which tells of how many bytes it was made. */
export const finishedName = (meetingId: string, recorded: number, uploaded: number, isVideo = false) =>
  `${recordingFolder(meetingId)}/finished-${recorded}-${uploaded}${isVideo ? '.mp4' : ''}`;

export const isFinished = (name: string): boolean => /\/finished-\d+-\d+/.test(name);

/**
 * Name of the file as which the interface stores an upload, or of the one to which pages from before an update append all that
 * they record.
 */
export function recordingName(meetingId: string, source: 'local' | 'upload'): string {
  return `${recordingFolder(meetingId)}/${source}`;
}

/** Folder of what was recorded of a meeting. Each run of a recorder has a file of its own there, and each call. */
export const soundFolder = (meetingId: string) => `${recordingFolder(meetingId)}/sounds`;

/** Name of such a file. Files are joined in the order of their times, in milliseconds. */
export const soundName = (meetingId: string, time: number, id: string) =>
  `${soundFolder(meetingId)}/${time}-${id}`;

/** Id of the run or call whose sound a file holds. */
export const soundIdOf = (name: string): string => name.replace(/.*\/(?:\d+-)?/, '');

/** Folder of the sounds of calls, by the calls' ids, until the calls are over. */
export const CALLS = 'calls';

export const callName = (callId: string) => `${CALLS}/${callId}`;

/** Refuses to feed a meeting that has ended. */
export function refuseEnded(meeting: Meeting): void {
  if (!isLive(meeting)) throw new Refusal(409, 'meeting_not_live');
}

/** Refuses to play or continue a discarded recording. Sound that arrives later becomes a recording of its own. */
export function refuseDiscarded(store: Store, meetingId: string): void {
  if (store.get(discardedRecordings, meetingId)) throw new Refusal(404, 'recording_discarded');
}

/** Address from which the finished recording can be read for a while; undefined where there is none. */
export function addressOfRecording(
  { store, files }: Pick<Service, 'store' | 'files'>,
  meeting: Meeting,
): string | undefined {
  const recording = store.get(recordings, meeting.$id);
  if (!recording) return undefined;
  // A browser that opens the address saves the recording under this name. Players look for ".mp4" in all of it.
  const name = nameOfMeeting(meeting);
  const title = showsPicture(recording) ? name : name.replaceAll('.mp4', '');
  const download = title + fileEnding(recording.contentType);
  return files.address(recording.name, 'read', { download, contentType: recording.contentType });
}

/** Address from which a player reads the finished recording. */
export function playingAddress(context: MeetingContext): string {
  const { store, meeting } = context;
  const address = addressOfRecording(context, meeting);
  if (address) return address;
  refuseDiscarded(store, meeting.$id);
  throw new Refusal(
    404,
    store.get(begunUploads, meeting.$id) ? 'recording_not_uploaded' : 'recording_not_found',
  );
}
