import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { hasText } from '../../../src/ui/text.ts';
import { askForHtmlIfAny, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { plainText } from '../../texts/html.ts';
import { saysNothing } from '../reading/empty-notes.ts';
import { checkUnsure, FROM_SAMPLE } from '../reading/kept-parts.ts';
import { attachedText, type TeamTexts, transcriptText } from '../reading/passages.ts';
import { besideTalk, unlessTooLong } from '../talk-threads.ts';
import { styleWords, toStyle } from './restyle.ts';

const { noteAsAsked } = besideTalk<typeof import('./note-as-asked.ts')>(
  new URL('./note-as-asked.ts', import.meta.url),
);

/** Typed words of a category, in its style. */
export const typedNote = async ({
  manualNote,
  manualOnly,
  detailLevel,
}: Pick<MeetingNote, 'manualNote' | 'detailLevel' | 'manualOnly'>): Promise<string> =>
  manualOnly ? (manualNote ?? '') : toStyle(manualNote ?? '', detailLevel);

/** Whether a text holds most of the typed words and numbers. */
function holdsWords(html: string, typed: string): boolean {
  const wordsOf = (text: string) =>
    text.toLowerCase().match(/[\p{L}\p{N}]*\p{N}[\p{L}\p{N}]*|\p{L}{4,}/gu) ?? [];
  const written = new Set(wordsOf(plainText(html)));
  const words = wordsOf(typed);
  return words.filter((word) => written.has(word)).length >= words.length / 2;
}

/**
 * Writes a category's note after the meeting, as HTML: with a model from all that was said and typed, otherwise the words
 * that were typed under it, and then what was said.
 */
export async function writeNote(models: Models, note: MeetingNote, meeting: TeamTexts): Promise<string> {
  // Typed words go to people's records, so they are not mixed with a sample.
  if (note.manualOnly || (meeting.isSample && hasText(note.manualNote ?? ''))) return typedNote(note);
  if (!models.settings.languageModel) {
    const typed = await typedNote(note);
    const heard = await unlessTooLong(noteAsAsked(note, meeting), '');
    if (saysNothing(heard)) return typed || heard;
    return typed + checkUnsure(heard, meeting.unsure);
  }
  const others = (meeting.meetingNotes ?? []).filter(({ $id }) => $id !== note.$id);
  const material = {
    transcript: transcriptText(meeting),
    typed: plainText(note.manualNote ?? ''),
    'typed-under-other-titles': others
      .map(({ manualNote }) => plainText(manualNote ?? ''))
      .join('\n')
      .trim(),
  };
  if (Object.values(material).every((text) => text === '')) return typedNote(note);
  const task = [
    `You write one note for a recruiter's records after a meeting. Its title is “${note.name}”.`,
    `What it is about: ${plainText(note.prompt) || 'what matters under this title'}`,
    styleWords(note.detailLevel),
    'The recruiter typed the words in <typed> for this note: keep all that they say. They are right where the transcript says otherwise.',
    FAITHFUL,
    'The documents in <attached>, if there are any, only help you to understand what was said, such as names and terms: note nothing that stands in them alone.',
    'Write no title above the text. When there is nothing to note, answer with a single hyphen.',
  ];
  const attached = attachedText(meeting);
  const html = await askForHtmlIfAny(models, task.join('\n'), { ...material, attached });
  if (!html) return typedNote(note);
  // Typed words are not lost, whatever a model makes of them.
  const written = holdsWords(html, material.typed) ? html : (await typedNote(note)) + html;
  return meeting.isSample ? FROM_SAMPLE + written : checkUnsure(written, meeting.unsure);
}
