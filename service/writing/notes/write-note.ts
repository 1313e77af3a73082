import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { hasText } from '../../../src/ui/text.ts';
import { askForHtmlIfAny, FAITHFUL } from '../../models/ask-model.ts';
import type { Models } from '../../models/model-server.ts';
import { plainText, readableText } from '../../texts/html.ts';
import { NOTHING_FOUND, saysNothing } from '../reading/empty-notes.ts';
import { FROM_SAMPLE } from '../reading/kept-parts.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { talkMaterial } from '../reading/talk-material.ts';
import { keepsTyped } from './keeps-typed.ts';
import { noteFromTalk } from './note-from-talk.ts';
import { inStyle, styleWords } from './restyle.ts';

/** Typed words of a category, in its style. */
export const typedNote = async ({
  manualNote,
  manualOnly,
  detailLevel,
}: Pick<MeetingNote, 'manualNote' | 'detailLevel' | 'manualOnly'>): Promise<string> =>
  manualOnly ? (manualNote ?? '') : inStyle(manualNote ?? '', detailLevel);

/** Text without its note's title, which many models write above it although it stands there already. */
const withoutTitle = (html: string, name: string) =>
  html.replace(/^<(h\d|p)>(.*?)<\/\1>(?=.)/, (line) =>
    plainText(line).replace(/:$/, '').toLowerCase() === name.toLowerCase() ? '' : line,
  );

/**
 * Writes a category's note after the meeting, as HTML: with a model from all that was said and typed, otherwise the words
 * that were typed under it, and then what was said.
 */
export async function writeNote(models: Models, note: MeetingNote, meeting: TeamTexts): Promise<string> {
  // Typed words go to people's records, so they are not mixed with a sample.
  if (note.manualOnly || (meeting.isSample && hasText(note.manualNote ?? ''))) return typedNote(note);
  if (!models.settings.languageModel) {
    const typed = await typedNote(note);
    const heard = noteFromTalk(note, meeting);
    return saysNothing(heard) ? typed || heard : typed + heard;
  }
  const others = (meeting.meetingNotes ?? []).filter(({ $id }) => $id !== note.$id);
  const typed = plainText(note.manualNote ?? '');
  const material = {
    ...talkMaterial(meeting),
    'typed-under-other-titles': others
      .map(({ manualNote }) => readableText(manualNote ?? ''))
      .join('\n')
      .trim(),
    typed: readableText(note.manualNote ?? ''),
  };
  if (![material.transcript, material['typed-under-other-titles'], typed].some(Boolean))
    return typedNote(note);
  const task = [
    `Write one note on this meeting for the recruiter's records. Its title is “${note.name}”.`,
    `What it is about: ${plainText(note.prompt) || 'what matters under this title'}`,
    styleWords(note.detailLevel),
    typed &&
      'The recruiter typed the words in <typed> for this note: keep all that they say, with each number and name. They are right where the transcript says otherwise.',
    FAITHFUL,
    material.attached &&
      'The documents in <attached> only help you to understand what was said, such as names and terms: note nothing that stands in them alone.',
    'Write no title above the note.',
  ];
  const html = await askForHtmlIfAny(models, task.filter(Boolean).join('\n'), material);
  if (!html) return (await typedNote(note)) || (material.transcript && NOTHING_FOUND);
  const text = withoutTitle(html, note.name);
  // Typed words are not lost, whatever a model makes of them.
  const written = keepsTyped(plainText(text), typed) ? text : (await typedNote(note)) + text;
  return meeting.isSample ? FROM_SAMPLE + written : written;
}
