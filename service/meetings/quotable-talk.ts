import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { UNCLEAR } from '../transcripts/notices.ts';

/** Has guessed lines say so, those of one person together. Whose words can't be made out may be unknown. */
function hideGuesses(lines: TranscriptSegment[]): TranscriptSegment[] {
  const shown: TranscriptSegment[] = [];
  for (const line of lines) {
    const last = shown.at(-1);
    if (!line.isUnclear) shown.push(line);
    else if (last?.isUnclear && (last.speaker === line.speaker || !last.speaker || !line.speaker))
      shown[shown.length - 1] = { ...last, speaker: last.speaker || line.speaker, end: line.end };
    else shown.push({ ...line, text: UNCLEAR });
  }
  return shown;
}

/** Talk as other texts may tell it. Guessed words are kept apart, since quotes of them would reach people's records. */
export const partTalk = (lines: TranscriptSegment[]) => ({
  speechData: hideGuesses(lines),
  guesses: lines.filter(({ isUnclear }) => isUnclear),
});
