import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { formatTime } from '../../src/ui/dates.ts';

/** Line of a transcript that nobody said, for a stretch between two seconds. */
export const notice = (text: string, start: number, end: number): TranscriptSegment => ({
  speaker: 'Noterra',
  text,
  start: Math.round(start * 1000),
  end: Math.round(end * 1000),
  isNotice: true,
});

/** Whether a line was said, and is no notice. */
export const wasSaid = ({ isNotice }: TranscriptSegment): boolean => !isNotice;

const TIMES = new Intl.ListFormat('en');

/** Where lines stand in a transcript, as in "at 01:10 and 02:45". */
export const timesOf = (lines: Pick<TranscriptSegment, 'start'>[]): string =>
  `at ${TIMES.format(new Set(lines.map(({ start }) => formatTime(start / 1000))))}`;

/** Stands for words that can't be made out, so that nobody takes what is said next for an answer. */
export const UNHEARD = '…';

export const isHeard = ({ text }: Pick<TranscriptSegment, 'text'>): boolean => text !== UNHEARD;

/** Stands for words that were only guessed, in all texts but the transcript. It is a gap in documents. */
export const UNCLEAR = '[unclear]';

/** Notices that stand in a missing transcript's place. */
export const LATE_TRANSCRIPT =
  'The transcript will appear here by itself: this recording has not been heard yet.';
export const REFUSED_TRANSCRIPT = 'This recording has no transcript: its sound could not be read.';

/** Notice for a stretch within a transcript. */
export const PART_REFUSED = 'This part of the recording could not be heard.';

/** Notice at the end of a transcript, or in its place, where a recording is missing. */
export const LOST_UPLOAD =
  'A recording that was being uploaded to this meeting has not arrived: the page was closed before.';

/** Notice at the end of a transcript that still grows. */
export const STILL_LISTENING = 'Noterra is still listening. The rest appears here by itself.';
