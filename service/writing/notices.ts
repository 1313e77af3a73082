import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';

/** Notices that stand in a missing transcript's place. */
export const LATE_TRANSCRIPT =
  'The transcript will appear here by itself: this recording has not been heard yet.';
export const REFUSED_TRANSCRIPT = 'This recording has no transcript: its sound could not be read.';

/** What was heard so far of a recording, and the notice that more will come. Lengths are in seconds. */
export function stillListening({
  lines,
  until,
  duration,
}: {
  lines: TranscriptSegment[];
  until: number;
  duration: number;
}): TranscriptSegment[] {
  const text = 'Noterra is still listening. The rest appears here by itself.';
  const end = { start: until * 1000, end: duration * 1000 };
  return [...lines, { speaker: 'Noterra', text, ...end, isNotice: true }];
}

/** Whether a line was said, and is no notice. */
export const wasSaid = ({ isNotice }: TranscriptSegment): boolean => !isNotice;
