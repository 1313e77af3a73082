import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { plainText } from '../../texts/html.ts';
import { NEEDS_MODEL } from '../reading/empty-notes.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { readRequest } from '../reading/read-request.ts';
import { noteFromTalk } from './note-from-talk.ts';

const read = ({ prompt }: MeetingNote) => readRequest(plainText(prompt));

/** A talk as its notes share it out: those that only a model can write keep nothing from the others. */
export const forNotes = (talk: TeamTexts): TeamTexts => ({
  ...talk,
  meetingNotes: (talk.meetingNotes ?? []).filter((note) => !read(note).needsModel),
});

/** Note made of what was said, as long as its prompt wants it. Says so where only a language model can write it. */
export function noteAsAsked(note: MeetingNote, talk: TeamTexts): string {
  const { most, needsModel } = read(note);
  const html = noteFromTalk(note, forNotes(talk), most);
  return html && needsModel ? NEEDS_MODEL : html;
}
