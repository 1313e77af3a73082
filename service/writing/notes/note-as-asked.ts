import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { escapeHtml, plainText } from '../../texts/html.ts';
import { correctTalk } from '../reading/corrections.ts';
import { NEEDS_MODEL, saysNothing } from '../reading/empty-notes.ts';
import { checkFirst } from '../reading/kept-parts.ts';
import { leaveOut, readLeftOut } from '../reading/leave-out.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Request, readRequest } from '../reading/read-request.ts';
import { readCategory } from '../sorting/read-talk.ts';
import { noteFromTalk } from './note-from-talk.ts';

const isOverview = ({ name, prompt }: MeetingNote) => readCategory(name, plainText(prompt)).overview > 0.5;
const isLimited = ({ most }: Request) => most.lines !== undefined || most.words !== undefined;

interface Read {
  /** Note with what its prompt wants alone: "Leave out salary" would be taken for a wish for it. */
  note: MeetingNote;
  request: Request;
}

function read(note: MeetingNote): Read {
  const request = readRequest(plainText(note.prompt));
  const { wanted, excluded } = request;
  const prompt = /[\p{L}\p{N}]/u.test(wanted) ? escapeHtml(wanted) : '';
  return { note: excluded.length > 0 ? { ...note, prompt } : note, request };
}

/** Words of those who want all that matters, for somebody who wasn't there. */
const FOR_OTHERS =
  /\bhand(?:ing)?[ -]?over\b|\b(?:has|have|needs?) to know\b|\b(?:should|must) know\b|\bup to speed\b|\btak(?:es?|ing) over\b/i;

/** A note that stands alone, and is to tell others what matters, sums the talk up. */
const asSummary = (note: MeetingNote, meeting: TeamTexts): MeetingNote =>
  (meeting.meetingNotes ?? []).length <= 1 && FOR_OTHERS.test(`${note.name} ${plainText(note.prompt)}`)
    ? { ...note, name: 'Summary', prompt: '' }
    : note;

/** What a note is made of: its talk without what its prompt leaves out, and what each note of the meeting wants. */
export function readForNote(asked: MeetingNote, meeting: TeamTexts): Read & { meeting: TeamTexts } {
  const { note: own, request } = read(asked);
  const note = asSummary(own, meeting);
  // What has no room in a short overview belongs into the notes beside it.
  const notes = (meeting.meetingNotes ?? [])
    .map(read)
    .filter((one) => one.note.$id === note.$id || !isLimited(one.request) || !isOverview(one.note));
  const allowed = leaveOut(correctTalk(meeting), request.excluded);
  const wanted = notes.map((one) => (one.note.$id === note.$id ? note : one.note));
  return { note, request, meeting: { ...allowed, meetingNotes: wanted } };
}

/**
 * Note made of what was said, without what its prompt leaves out, and as long as it wants it. Says so where it asks for
 * something that quotes can't give.
 */
export function noteAsAsked(asked: MeetingNote, talk: TeamTexts): string {
  const { note, request, meeting } = readForNote(asked, talk);
  const html = noteFromTalk(note, meeting, request.most);
  if (html && (request.isBeyondRules || request.isLetter)) return NEEDS_MODEL;
  if (!html || saysNothing(html)) return html;
  const { unknown } = readLeftOut(request.excluded);
  return unknown.length > 0 && !meeting.isSample ? checkFirst(unknown) + html : html;
}
