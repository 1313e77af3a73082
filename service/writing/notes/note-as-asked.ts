import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { NEEDS_MODEL } from '../reading/empty-notes.ts';
import { leaveOut, readLeftOut } from '../reading/leave-out.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Request, readRequest } from '../reading/read-request.ts';
import { noteFromTalk } from './note-from-talk.ts';

interface Read {
  /** Note with what its prompt wants alone: "Leave out salary" would be taken for a wish for it. */
  note: MeetingNote;
  request: Request;
}

/** Words of those who want all that matters, for somebody who wasn't there. */
const FOR_OTHERS = /\bhand(?:ing)?[ -]?over\b|\bup to speed\b/i;

function read(note: MeetingNote): Read {
  const prompt = plainText(note.prompt);
  const request = readRequest(prompt);
  if (FOR_OTHERS.test(`${note.name} ${prompt}`))
    return { note: { ...note, name: 'Summary', prompt: '' }, request };
  return { note: { ...note, prompt: escapeHtml(request.wanted) }, request };
}

/** What a note is made of: its talk without what its prompt leaves out, and what each note of the meeting wants. */
export function readForNote(asked: MeetingNote, meeting: TeamTexts): Read & { meeting: TeamTexts } {
  const { note, request } = read(asked);
  const meetingNotes = (meeting.meetingNotes ?? []).map((one) => read(one).note);
  return { note, request, meeting: { ...leaveOut(meeting, request.excluded), meetingNotes } };
}

/**
 * Note made of what was said, without what its prompt leaves out, and as long as it wants it. Says so where it asks for
 * something that quotes can't give, or leaves out what these rules don't know.
 */
export function noteAsAsked(asked: MeetingNote, talk: TeamTexts): string {
  const { note, request, meeting } = readForNote(asked, talk);
  const html = noteFromTalk(note, meeting, request.most);
  const isForModel =
    request.isBeyondRules || request.isLetter || readLeftOut(request.excluded).unknown.length > 0;
  return html && isForModel ? NEEDS_MODEL : html;
}
