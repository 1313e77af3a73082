import { type Element, isTag } from 'domhandler';
import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { blocksOf, escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { correctTalk } from '../reading/corrections.ts';
import { NEEDS_MODEL, saysNothing } from '../reading/empty-notes.ts';
import { checkFirst } from '../reading/kept-parts.ts';
import { leaveOut, readLeftOut } from '../reading/leave-out.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { type Request, readRequest } from '../reading/read-request.ts';
import { remarksOf, shareOf, worthOf } from '../reading/remarks.ts';
import { readCategory } from '../sorting/read-talk.ts';
import { MAIN_SUBJECTS } from '../sorting/subjects.ts';
import { noteFromTalk } from './note-from-talk.ts';

/** Fewest words that a whole note may have: "three words they'd use" asks for something else. */
const FEWEST_WORDS = 10;
/** Length of a quote's end by which its remark is found again, whatever fillers it began with. */
const LENGTH_OF_END = 20;

interface Line {
  element: Element;
  text: string;
  worth: number;
  subject: number;
  isMain: boolean;
}

/** Lines of a note in the order in which they matter. In an overview, each tells of another subject as long as there are any. */
function rank(lines: Line[], isOverview: boolean): Line[] {
  const best = lines.toSorted((a, b) => b.worth - a.worth);
  if (!isOverview) return best;
  const first = new Map(best.toReversed().map((line) => [line.subject, line]));
  const main = best.filter(({ isMain }) => isMain).slice(0, 1);
  return [...new Set([...main, ...best.filter((line) => first.get(line.subject) === line), ...best])];
}

/** Leaves as many lines and words of a note as were asked for: those that matter most, in their own order. */
function keepMost(html: string, meeting: TeamTexts, most: Request['most'], isOverview: boolean): string {
  const mostWords = (most.words ?? 0) < FEWEST_WORDS ? Number.POSITIVE_INFINITY : most.words!;
  const mostLines = most.lines ?? Number.POSITIVE_INFINITY;
  const nodes = parseHtml(html);
  const blocks = blocksOf(nodes);
  const elements = blocks.flatMap((block) => (block.name === 'ul' ? block.children.filter(isTag) : [block]));
  const remarks = remarksOf(meeting);
  const lines = elements.flatMap((element): Line[] => {
    const text = plainText([element]);
    const told = remarks.filter((remark) => text.includes(remark.text.slice(-LENGTH_OF_END)));
    const [first] = told.toSorted((a, b) => worthOf(b) - worthOf(a));
    if (!first) return [];
    const subject = first.shares.indexOf(Math.max(...first.shares));
    return [{ element, text, worth: worthOf(first), subject, isMain: shareOf(first, MAIN_SUBJECTS) > 0.5 }];
  });
  let room = mostWords;
  const kept = rank(lines, isOverview)
    .slice(0, mostLines)
    .filter(({ text }) => {
      room -= text.split(/\s+/).length;
      return room >= 0;
    });
  for (const { element } of lines.filter((line) => !kept.includes(line))) {
    const siblings = element.parent?.children ?? nodes;
    siblings.splice(siblings.indexOf(element), 1);
  }
  return toHtml(nodes);
}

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
  const html = noteFromTalk(note, meeting);
  if (html && (request.isBeyondRules || request.isLetter)) return NEEDS_MODEL;
  if (!html || saysNothing(html)) return html;
  const kept = isLimited(request) ? keepMost(html, meeting, request.most, isOverview(note)) : html;
  const { unknown } = readLeftOut(request.excluded);
  return unknown.length > 0 && !meeting.isSample ? checkFirst(unknown) + kept : kept;
}
