import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { meetings } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { wasSaid } from '../transcripts/notices.ts';
import { spellingsOf } from './vocabulary.ts';

/** Limit for a spelling, in words and signs. Longer ones are nobody's misspelling. */
const MOST_PARTS = 50;

/** Word with the marks that are vowels in some scripts. Chinese and Japanese put no blanks between words. */
const WORD = /[[\p{L}\p{M}\p{N}]--[\p{Script=Han}\p{Script=Hiragana}]]+/v;
const PARTS = new RegExp(String.raw`${WORD.source}|\s+|\S`, 'gv');

/** Words, blanks and single signs of a text. */
const partsOf = (text: string): string[] => text.match(PARTS) ?? [];

const isWord = (part = '') => WORD.test(part);

/** Wrong spellings, part by part, so that a text is mended in the same time however many there are. */
interface Spellings {
  next: Map<string, Spellings>;
  /** Right spelling for the parts up to here. */
  right?: string;
}

const keyOf = (part: string) => (part.trim() ? part.toLowerCase() : ' ');

function readSpellings(store: Store, teamId: string): Spellings {
  const all: Spellings = { next: new Map() };
  for (const { to, from } of spellingsOf(store, teamId)) {
    for (const wrong of from) {
      const parts = partsOf(wrong.trim());
      if (parts.length === 0 || parts.length > MOST_PARTS) continue;
      let place = all;
      for (const key of parts.map(keyOf)) {
        const next = place.next.get(key) ?? { next: new Map() };
        place.next.set(key, next);
        place = next;
      }
      place.right ??= to.trim();
    }
  }
  return all;
}

/** Longest wrong spelling that begins at a part and stands there as whole words. */
function findWrong(spellings: Spellings, parts: string[], start: number) {
  let found: { right: string; end: number } | undefined;
  if (isWord(parts[start - 1])) return found;
  let place: Spellings | undefined = spellings;
  for (let end = start; end < parts.length; ) {
    place = place.next.get(keyOf(parts[end++]!));
    if (!place) break;
    if (place.right !== undefined && !isWord(parts[end])) found = { right: place.right, end };
  }
  return found;
}

/**
 * Replaces wrong spellings in a text by the team's own, as whole words and in any letter case. Replacements are not
 * mended again, and of two wrong spellings that fit the longer one counts.
 */
function mend(spellings: Spellings, text: string): string {
  const parts = partsOf(text);
  let mended = '';
  for (let index = 0; index < parts.length; ) {
    const wrong = findWrong(spellings, parts, index);
    mended += wrong?.right ?? parts[index];
    index = wrong?.end ?? index + 1;
  }
  return mended;
}

/** Transcript with the spellings that the meeting's team wants. */
export function mendSpellings<Line extends TranscriptSegment>(
  store: Store,
  meetingId: string,
  transcript: Line[],
): Line[] {
  const spellings = readSpellings(store, store.get(meetings, meetingId)?.teamId ?? '');
  if (spellings.next.size === 0) return transcript;
  return transcript.map((line) => (wasSaid(line) ? { ...line, text: mend(spellings, line.text) } : line));
}
