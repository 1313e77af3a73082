import { chooseMost, weigh } from '../notes/best-lines.ts';
import { emptyNote } from '../notes/categories.ts';
import { noteFromTalk } from '../notes/note-from-talk.ts';
import { notesOf, type TeamTexts, type WrittenSentence } from '../reading/passages.ts';
import type { Request } from '../reading/read-request.ts';
import { layOutNotes } from './as-markdown.ts';

const MOST_LINES = 8;

/** Words of those who want a summary, and titles of such notes. */
export const SUMMARY =
  /\b(?:gist|highlights|(?:key|main|most important) points|nutshell|overview|recap|summar(?:y|i[sz]e)|sum (?:\w+ ){0,2}up|takeaways|tl;?dr|(?:was|we) discuss(?:ed)?(?=\W*$))\b/i;

/**
 * Summary of a meeting: its own note of that name, the first sentence of each note, or else what was said in short. It is as long
 * as somebody wants it.
 */
export function summarise(meeting: TeamTexts, most: Request['most'] = {}): WrittenSentence[] {
  const inShort = emptyNote({ name: 'Summary', prompt: '' });
  const written = notesOf(meeting);
  const say = () =>
    notesOf({ ...meeting, meetingNotes: [{ ...inShort, combinedNote: noteFromTalk(inShort, meeting) }] });
  const notes = written.length > 0 ? written : say();
  const categories = [...Map.groupBy(notes, ({ category }) => category).values()];
  const summary = notes.filter(({ category }) => categories.length === 1 || SUMMARY.test(category));
  if (most.lines || most.words) return chooseMost(weigh(summary.length > 0 ? summary : notes), most);
  return (summary.length > 0 ? summary : categories.map(([first]) => first!)).slice(0, MOST_LINES);
}

/** The same as Markdown. */
export const writeSummary = (meeting: TeamTexts): string => layOutNotes(summarise(meeting)).join('\n\n');
