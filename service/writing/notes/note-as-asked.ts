import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { plainText } from '../../texts/html.ts';
import { correctTalk } from '../reading/corrections.ts';
import { NEEDS_MODEL } from '../reading/empty-notes.ts';
import { forbids } from '../reading/forbids.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { readRequest } from '../reading/read-request.ts';
import { noteFromTalk } from './note-from-talk.ts';

/** Whether a note's prompt asks for something that quotes can't give. */
function needsModel({ prompt }: MeetingNote): boolean {
  const text = plainText(prompt);
  const { isBeyondRules, isLetter } = readRequest(text);
  return isBeyondRules || isLetter || forbids(text);
}

/** A talk as its notes share it out: those that only a model can write keep nothing from the others. */
export const forNotes = (talk: TeamTexts): TeamTexts => ({
  ...correctTalk(talk),
  meetingNotes: (talk.meetingNotes ?? []).filter((note) => !needsModel(note)),
});

/** Note made of what was said, as long as its prompt wants it. Says so where only a language model can write it. */
export function noteAsAsked(note: MeetingNote, talk: TeamTexts): string {
  const html = noteFromTalk(note, forNotes(talk), readRequest(plainText(note.prompt)).most);
  return html && needsModel(note) ? NEEDS_MODEL : html;
}
