import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { besideTalk, unlessTooLong } from '../talk-threads.ts';
import { partRequests } from './find-requests.ts';

const thread = besideTalk<typeof import('./find-requests.ts')>(
  new URL('./find-requests.ts', import.meta.url),
);

/** Meeting without the sentences in which somebody asks not to write something down, and the lines that hold them. */
export async function heedRequests<Texts extends TeamTexts>(
  meeting: Texts,
): Promise<{ meeting: Texts; asked: TranscriptSegment[] }> {
  const { speechData, guesses = [], isSample } = meeting;
  if (!speechData || isSample) return { meeting, asked: [] };
  const found = await unlessTooLong(thread.partRequests(speechData, guesses), undefined);
  const { asked, ...rest } = found ?? partRequests(speechData, guesses);
  return { meeting: { ...meeting, ...rest }, asked };
}
