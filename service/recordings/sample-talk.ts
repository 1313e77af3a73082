import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import type { Service } from '../server/routing.ts';
import { type FinishedRecording, recordingFolder, showsPicture } from './recordings.ts';

const FOLDER = path.join(import.meta.dirname, 'sample-talks');

export const readTalk = (file: string): Buffer => readFileSync(path.join(FOLDER, file));

/** Transcript of a sample talk. */
export const readTalkTranscript = (file: string): TranscriptSegment[] =>
  JSON.parse(readFileSync(path.join(FOLDER, file.replace(/\.\w+$/, '.json')), 'utf8'));

/** Sample talk that bots and conference calls bring, since nobody plays the people whom they meet. */
export const BROUGHT_TALK = 'phone-screen.webm';

/** Sample talk of bots that film the call. */
const FILMED_TALK = 'intake-call.mp4';

const talkOf = (isFilmed: boolean) => (isFilmed ? FILMED_TALK : BROUGHT_TALK);

/** Transcript of a recording that is a sample talk. */
export const readSampleTranscript = (recording: FinishedRecording) =>
  readTalkTranscript(talkOf(showsPicture(recording)));

/** Makes a sample talk the recording of a meeting in which nothing else was recorded. */
export async function bringTalk(
  { store, files }: Pick<Service, 'store' | 'files'>,
  meetingId: string,
): Promise<FinishedRecording> {
  const bot = store
    .find(feedingSources, { meetingId, type: 'bot' })
    .findLast(({ hasRecorded }) => hasRecorded);
  const isFilmed = typeof bot?.details.view === 'string';
  const talk = talkOf(isFilmed);
  const name = `${recordingFolder(meetingId)}/${talk}`;
  const contentType = isFilmed ? 'video/mp4' : 'audio/webm';
  await files.write(name, readTalk(talk));
  const duration = (readTalkTranscript(talk).at(-1)?.end ?? 0) / 1000;
  return { name, contentType, duration, isSample: true };
}
