import { type ChildNode, isTag } from 'domhandler';
import type { MeetingNote, TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { hasText } from '../../../src/ui/text.ts';
import { escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { timesOf } from '../../transcripts/notices.ts';
import { saysNothing } from './empty-notes.ts';
import type { TeamTexts } from './passages.ts';

const STAYS = ', which stays in Noterra';
const IS_KEPT = /, which stays? in Noterra/;
const SAMPLE_MARK = `From a sample talk${STAYS}`;

const CHECK_MARK = 'Noterra doesn’t know what is meant by';
const ASKED_MARK = 'not to be written down';
const UNTIL_DELETED = 'in Noterra until you delete this line:';

/** First line of notes that were made of a sample talk. */
export const FROM_SAMPLE = `<p>${SAMPLE_MARK}:</p>`;

/** First line of a note that may hold what was to be left out. It goes to nobody's record before somebody has read it. */
export const checkFirst = (names: string[]): string =>
  `<p>${CHECK_MARK} “${escapeHtml(names.join('”, “'))}”, which was to be left out. Please check this note, which stays ${UNTIL_DELETED}</p>`;

const NAMES = new Intl.ListFormat('en');

/** Says who asked not to write something down, and when, but not what it was. */
function tellAsked(asked: TranscriptSegment[]): string {
  const people = [...Map.groupBy(asked, ({ speaker }) => speaker || 'Somebody')];
  const names = NAMES.format(people.map(([name, lines]) => `${name} (${timesOf(lines)})`));
  return `${escapeHtml(names)} said, it seems, that something is ${ASKED_MARK}. Only sentences that surely say so are left out.`;
}

/** Text that may hold what somebody asked not to write down, with a first line that has it wait for a person's look. */
export const waitForLook = (html: string, asked: TranscriptSegment[]): string =>
  html && asked.length > 0
    ? `<p>${tellAsked(asked)} Please check this note, which stays ${UNTIL_DELETED}</p>${html}`
    : html;

/** The same for a document, as a gap: one with gaps waits for a person. */
export const gapOfAsked = (asked: TranscriptSegment[]): string =>
  asked.length > 0 ? `<p>[${tellAsked(asked)} Please check this document, and delete this line]</p>` : '';

const END_OF_LINE = `${UNTIL_DELETED}</p>`;

/** First line of a note in which somebody has yet to see that it holds nothing of what was not to be written down. */
function askedLineIn(html: string): string | undefined {
  const end = html.indexOf(END_OF_LINE);
  const line = end < 0 ? '' : html.slice(html.lastIndexOf('<p>', end), end + END_OF_LINE.length);
  return line.includes(ASKED_MARK) ? line : undefined;
}

/** That line of a meeting's notes, where one of them still has it. */
export const findAskedLine = (notes: MeetingNote[] | null | undefined): string | undefined =>
  (notes ?? []).flatMap(({ combinedNote }) => askedLineIn(combinedNote ?? '') ?? [])[0];

export const withoutAskedLine = (html: string): string => html.replace(askedLineIn(html) ?? '', '');

/** Whether a note waits in Noterra until somebody has deleted its first line, whyever. */
export const waitsForLook = ({ combinedNote }: MeetingNote): boolean =>
  (combinedNote ?? '').includes(END_OF_LINE);

/** What the line says, for a mail about the notes. */
export const tellWaiting = (line: string): string =>
  plainText(line).replace(
    /Please check .*/,
    'Please check the notes: each stays in Noterra until you delete its first line.',
  );

/** Line that keeps a whole note in Noterra. */
const MARK_OF_ALL = new RegExp(`<p>(?:${SAMPLE_MARK}:|[^<>]*${UNTIL_DELETED})</p>`);

/** Part of a note that stays in Noterra, and says so. What people type before or after it is theirs. */
export const keptHere = (source: string, html: string): string =>
  `<blockquote><p>From ${escapeHtml(source)}${STAYS}:</p>${html}</blockquote>`;

/** Text without its parts that stay in Noterra. */
function withoutKept(html: string): string {
  if (!IS_KEPT.test(html)) return html;
  const isKept = (node: ChildNode) =>
    isTag(node) && node.name === 'blockquote' && IS_KEPT.test(plainText([node]));
  const rest = toHtml(parseHtml(html).filter((node) => !isKept(node)));
  return hasText(rest) ? rest : '';
}

/** Notes without their parts that stay in Noterra. */
export const withoutKeptParts = (notes: MeetingNote[] | null | undefined) =>
  (notes ?? []).map((note) => ({ ...note, combinedNote: withoutKept(note.combinedNote ?? '') }));

const countMarks = (html: string) => html.split(IS_KEPT).length;

/** Rewritten text, marked again if it lost the mark of a sample talk or of documents. */
export function keepMark(before: string, after: string): string {
  const [line] = MARK_OF_ALL.exec(before) ?? [];
  if (line) return MARK_OF_ALL.test(after) ? after : line + after;
  if (!IS_KEPT.test(before)) return after;
  const isLost = countMarks(withoutKept(after)) > 1 || countMarks(after) < countMarks(before);
  const isMoved = !hasText(withoutKept(before)) && hasText(withoutKept(after));
  return isLost || isMoved ? keptHere('attached documents', after) : after;
}

/** Text of a note for people's records: without what was made of a sample talk, of documents, or of nothing. */
export function ownText({ manualNote, combinedNote }: MeetingNote): string {
  const text = withoutKept(combinedNote ?? '');
  if (IS_KEPT.test(text)) return manualNote ?? '';
  return saysNothing(text) ? '' : text;
}

/**
 * Texts without a sample talk, attached documents and all that was made of them. Nothing else may reach people's records
 * or clients.
 */
export function shareable<Texts extends TeamTexts>(texts: Texts): Texts {
  const meetingNotes = (texts.meetingNotes ?? []).map((note) => ({
    ...note,
    combinedNote: note.combinedNote === null ? note.manualNote : ownText(note),
  }));
  return {
    ...texts,
    meetingNotes,
    attached: [],
    changedNotes: texts.changedNotes?.map(withoutKept),
    speechData: texts.isSample ? null : texts.speechData,
  };
}
