import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { meetings } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { wasSaid } from '../writing/passages.ts';
import { spellingsOf } from './vocabulary.ts';

const normal = (text: string) => text.toLowerCase().replace(/\s+/g, ' ');

/**
 * Function that replaces wrong spellings in a text by the team's own, as whole words and in any letter case.
 * Replacements are not mended again, and of two wrong spellings that fit the longer one counts.
 */
function spellingMender(store: Store, teamId: string): (text: string) => string {
  const right = new Map<string, string>();
  for (const { to, from } of spellingsOf(store, teamId)) {
    for (const wrong of from) if (!right.has(normal(wrong))) right.set(normal(wrong), to.trim());
  }
  if (right.size === 0) return (text) => text;
  const patterns = [...right.keys()]
    .sort((a, b) => b.length - a.length)
    .map((wrong) => wrong.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&').replaceAll(' ', '\\s+'));
  const wrongWords = new RegExp(`(?<![\\p{L}\\p{N}])(?:${patterns.join('|')})(?![\\p{L}\\p{N}])`, 'giu');
  return (text) => text.replace(wrongWords, (found) => right.get(normal(found)) ?? found);
}

/** Transcript with the spellings that the meeting's team wants. */
export function mendSpellings(store: Store, meetingId: string, transcript: TranscriptSegment[]) {
  const mend = spellingMender(store, store.get(meetings, meetingId)?.teamId ?? '');
  return transcript.map((line) => (wasSaid(line) ? { ...line, text: mend(line.text) } : line));
}
