import type { Meeting } from '../../src/meetings/meeting.ts';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { kind, type Store } from '../server/store.ts';
import type { Heard } from '../transcripts/hear-recording.ts';
import { notice, STILL_LISTENING, wasSaid } from '../transcripts/notices.ts';
import { dueTexts } from './due-texts.ts';
import { nameSpeakers } from './name-speakers.ts';

/** Recordings as far as they were heard, so that nothing is heard twice; the id is the meeting's. */
export const hearings = kind<
  Heard & {
    /** The recording's length in seconds. */
    duration: number;
    /** Fingerprint of the sound that was heard last, by which it is found again in another file of the recording. */
    lastSound?: string;
  }
>('hearings', { isOfMeeting: true });

/** How far the meeting's recording was heard, while somebody still listens to it. */
export const currentHearing = (store: Store, { $id, status }: Pick<Meeting, '$id' | 'status'>) =>
  status === 'transcrpt' || store.get(dueTexts, $id)?.from === 'transcrpt'
    ? store.get(hearings, $id)
    : undefined;

/** How many lines of a meeting were heard so far. */
export const countHeard = (store: Store, meetingId: string): number =>
  store.get(hearings, meetingId)?.lines.filter(({ isDoubted }) => !isDoubted).length ?? 0;

/** Transcript as it is stored or, while the recording is being heard, as far as it has grown. */
export async function transcriptSoFar(
  store: Store,
  meeting: Meeting,
  stored: TranscriptSegment[] | null,
): Promise<TranscriptSegment[] | null> {
  const hearing = currentHearing(store, meeting);
  if (!hearing || stored?.some(wasSaid)) return stored;
  const advice = store.get(dueTexts, meeting.$id)?.advice;
  if (!hearing.until && !advice) return stored;
  // Who is who among the voices of one recording is settled at its end.
  const lines = hearing.lines.map(({ who, isDoubted: _, ...line }) =>
    typeof who === 'number' ? line : { who, ...line },
  );
  const rest = advice ? `${advice} The transcript then appears here by itself.` : STILL_LISTENING;
  return [...(await nameSpeakers(store, meeting, lines)), notice(rest, hearing.until, hearing.duration)];
}
