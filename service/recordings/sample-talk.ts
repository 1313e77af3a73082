import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';

const FOLDER = path.join(import.meta.dirname, 'sample-talks');

export const readTalk = (file: string): Buffer => readFileSync(path.join(FOLDER, file));

/** Who says what in a sample talk, and when. */
export const readTalkTranscript = (file: string): TranscriptSegment[] =>
  JSON.parse(readFileSync(path.join(FOLDER, file.replace(/\.\w+$/, '.json')), 'utf8'));

/** What bots and calls bring, since nothing of a real conversation reaches this machine through them. */
export const BROUGHT_TALK = 'phone-screen.webm';
