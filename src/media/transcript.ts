import type { Meeting } from '../meetings/meeting.ts';
import type { TranscriptSegment } from '../meetings/meeting-details.ts';
import { getLongDateTime } from '../ui/dates.ts';

/** Mark of words that are only guessed. */
export const UNCLEAR = 'unclear';

const toSecond = (ms: number) => Math.floor(ms / 1000);

/** The segment heard in each second; where two share one, it belongs to the later. */
export function mapSeconds(segments: TranscriptSegment[]): Map<number, number> {
  const seconds = new Map<number, number>();
  for (const [index, { start, end }] of segments.entries()) {
    for (let second = toSecond(start); second <= toSecond(end); second++) seconds.set(second, index);
  }
  return seconds;
}

/** Formats a time as "1:05", and from one hour on as "1:05:10". */
export function formatStart(ms: number): string {
  const seconds = toSecond(ms);
  const pad = (value: number) => String(value).padStart(2, '0');
  const hours = Math.floor(seconds / 3600);
  const minutes = Math.floor(seconds / 60) % 60;
  return `${hours ? `${hours}:${pad(minutes)}` : minutes}:${pad(seconds % 60)}`;
}

/** Indexes of the segments that contain the term, whatever its case. */
export function findMatches(segments: TranscriptSegment[], term: string): number[] {
  const wanted = term.toLowerCase();
  return segments.flatMap(({ text }, index) => (text.toLowerCase().includes(wanted) ? [index] : []));
}

/** Cuts a text at a term; every second piece is an occurrence, written as in the text. */
export function cutAtTerm(text: string, term: string): string[] {
  const pattern = term.replace(/[.*+?^${}()|[\]\\]/g, '\\$&');
  return pattern ? text.split(new RegExp(`(${pattern})`, 'gi')) : [text];
}

/** Transcript as plain text, to copy or to keep in a file. */
export function toText(
  { description, startTime, hasSampleTalk }: Pick<Meeting, 'description' | 'startTime' | 'hasSampleTalk'>,
  segments: TranscriptSegment[],
): string {
  const lines = segments.map(({ speaker, text, isUnclear }) => {
    const said = isUnclear ? `${text} (${UNCLEAR})` : text;
    return speaker ? `${speaker}: ${said}` : said;
  });
  const time = `${getLongDateTime(startTime)}${hasSampleTalk ? ' (a sample talk)' : ''}`;
  return `${description}: ${time}\n${lines.join('\n')}`;
}
