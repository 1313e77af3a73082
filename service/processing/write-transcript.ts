import { BufferTarget } from 'mediabunny';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { meetingContents, meetings } from '../meetings/meetings.ts';
import { isOwnText, rememberOwnTexts } from '../meetings/own-texts.ts';
import { cutRecording } from '../recordings/cut-recording.ts';
import { type FinishedRecording, recordings } from '../recordings/recordings.ts';
import { readSampleTranscript } from '../recordings/sample-talk.ts';
import type { Service } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { mendSpellings } from '../vocabulary/mend-spellings.ts';
import { type Heard, hearRecording, NOTHING_HEARD } from '../writing/hear-recording.ts';
import type { Models } from '../writing/model-server.ts';
import { LATE_TRANSCRIPT, NO_TRANSCRIPT, wasSaid } from '../writing/passages.ts';
import { keepsNoRecording } from './discard-recording.ts';
import { speechHints } from './speech-hints.ts';

/** Recordings as far as they were heard, so that nothing is sent twice; the id is the meeting's. */
const hearings = kind<Heard & { file: string }>('hearings');

async function hear(
  { store, files, ...models }: Service & Models,
  meetingId: string,
  recording: FinishedRecording,
): Promise<TranscriptSegment[]> {
  const { name: file } = recording;
  const meeting = store.get(meetings, meetingId);
  const known = store.get(hearings, meetingId);
  const cut = async (from: number, to: number) => {
    const target = new BufferTarget();
    const piece = await cutRecording(files, file, { from, to }, () => target);
    return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
  };
  return hearRecording(
    models,
    { duration: recording.duration, cut },
    known?.file === file ? known : NOTHING_HEARD,
    (heard) => store.save(hearings, meetingId, { ...heard, file }),
    meeting && speechHints(store, meeting),
  );
}

/** Notice in a missing transcript's place, which says why there is none. */
const notice = (text: string, recording: FinishedRecording): TranscriptSegment[] => [
  {
    speaker: 'Noterra',
    text,
    start: 0,
    end: Math.round(recording.duration * 1000),
    isNotice: true,
  },
];

/** Sentence for members who keep no recordings, on why this one is still there. */
function reasonToStay(store: Store, meetingId: string, standIn: string): string {
  const meeting = store.get(meetings, meetingId);
  const isKept = standIn !== LATE_TRANSCRIPT && meeting && keepsNoRecording(store, meeting);
  return isKept ? ' That is why it was not discarded.' : '';
}

const moveLines = (lines: TranscriptSegment[], by: number) =>
  lines.map((line) => ({ ...line, start: line.start + by, end: line.end + by }));

/** Writes the transcript, unless members have changed it since. Without a model, a notice stands in its place. */
export async function writeTranscript(
  service: Service & Models,
  meetingId: string,
  standIn = NO_TRANSCRIPT,
): Promise<void> {
  const { store, settings } = service;
  const recording = store.get(recordings, meetingId);
  if (!recording) return;
  const start = (recording.follows ?? 0) * 1000;
  const isHeard = store.get(meetingContents, meetingId)?.speechData?.some(wasSaid);
  // No notice replaces a transcript. Sample talks need no model, since their words are known.
  if (!settings.speechModel && isHeard && start === 0 && !recording.isSample) return;
  let lines: TranscriptSegment[];
  if (recording.isSample) lines = readSampleTranscript(recording);
  else if (settings.speechModel) lines = await hear(service, meetingId, recording);
  else lines = notice(standIn + reasonToStay(store, meetingId, standIn), recording);
  // Sound that has arrived meanwhile belongs to it.
  if (store.get(recordings, meetingId)?.name !== recording.name) {
    return writeTranscript(service, meetingId, standIn);
  }
  const written = mendSpellings(store, meetingId, moveLines(lines, start));
  store.transaction(() => {
    const before = store.get(meetingContents, meetingId)?.speechData ?? [];
    const isOwn = !before.some(wasSaid) || isOwnText(store, meetingId, 'transcript', JSON.stringify(before));
    if (!isOwn && start === 0) return;
    // Earlier lines stay: their sound was discarded, so that nothing else is left of it.
    const transcript = [...before.filter((line) => line.start < start), ...written];
    store.update(meetingContents, meetingId, { speechData: transcript });
    if (isOwn) rememberOwnTexts(store, meetingId, [['transcript', JSON.stringify(transcript)]]);
  });
}
