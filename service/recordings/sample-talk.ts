import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import type { Service } from '../server/routing.ts';
import { type FinishedRecording, recordingFolder } from './recordings.ts';

const FOLDER = path.join(import.meta.dirname, 'sample-talks');

export const readTalk = (file: string): Buffer => readFileSync(path.join(FOLDER, file));

/** Transcript of a sample talk. */
export const readTalkTranscript = (file: string): TranscriptSegment[] =>
  JSON.parse(readFileSync(path.join(FOLDER, file.replace(/\.\w+$/, '.json')), 'utf8'));

/** Sample talk that bots and calls bring, since no real conversation reaches this machine through them. */
export const BROUGHT_TALK = 'phone-screen.webm';

/** Makes the sample talk the recording of a meeting in which nothing else was recorded. */
export async function bringTalk(files: Service['files'], meetingId: string): Promise<FinishedRecording> {
  const name = `${recordingFolder(meetingId)}/${BROUGHT_TALK}`;
  const contentType = 'audio/webm';
  await files.write(name, readTalk(BROUGHT_TALK), contentType);
  const duration = (readTalkTranscript(BROUGHT_TALK).at(-1)?.end ?? 0) / 1000;
  return { name, contentType, duration, isSample: true };
}
