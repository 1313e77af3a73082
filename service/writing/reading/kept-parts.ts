import { type ChildNode, isTag } from 'domhandler';
import type { MeetingNote, TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import { hasText } from '../../../src/ui/text.ts';
import { escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { timesOf } from '../../transcripts/notices.ts';
import { saysNothing } from './empty-notes.ts';
import type { TeamTexts } from './passages.ts';

const STAYS = ', which stays in Noterra';
const SAMPLE_MARK = `From a sample talk${STAYS}`;

const CHECK_MARK = 'Noterra doesn’t know what is meant by';
const UNSURE_MARK = 'Something was left out that was not to be written down, and Noterra isn’t sure';

/** First line of notes that were made of a sample talk. */
export const FROM_SAMPLE = `<p>${SAMPLE_MARK}:</p>`;

/** First line of a note that may hold what was to be left out. It goes to nobody's record before somebody has read it. */
export const checkFirst = (names: string[]): string =>
  `<p>${CHECK_MARK} “${escapeHtml(names.join('”, “'))}”, which was to be left out. Please check this note${STAYS} until you delete this line:</p>`;

/** Text that may hold what somebody asked not to write down, with a first line that says so. */
export const checkUnsure = (html: string, unsure: TranscriptSegment[] = []): string =>
  html && unsure.length > 0
    ? `<p>${UNSURE_MARK} that it was all. What was asked for stands in the transcript ${timesOf(unsure)}. Please check this note${STAYS} until you delete this line:</p>${html}`
    : html;

/** The same for a document. As it's a gap, it waits for a person. */
export const gapOfUnsure = (unsure: TranscriptSegment[] = []): string =>
  unsure.length > 0
    ? `<p>[${UNSURE_MARK} that it was all. Please see the transcript ${timesOf(unsure)}, check this document, and delete this line]</p>`
    : '';

/** Whether somebody has yet to see that notes hold nothing of what was not to be written down. */
export const areUnchecked = (notes: MeetingNote[] | null | undefined): boolean =>
  (notes ?? []).some(({ combinedNote }) => combinedNote?.includes(UNSURE_MARK));

/** Line that keeps a whole note in Noterra. */
const MARK_OF_ALL = new RegExp(`<p>(?:${SAMPLE_MARK}|${CHECK_MARK}|${UNSURE_MARK})[^<>]*</p>`);

/** Part of a note that stays in Noterra, and says so. What people type before or after it is theirs. */
export const keptHere = (source: string, html: string): string =>
  `<blockquote><p>From ${escapeHtml(source)}${STAYS}:</p>${html}</blockquote>`;

/** Text without its parts that stay in Noterra. */
function withoutKept(html: string): string {
  if (!html.includes(STAYS)) return html;
  const isKept = (node: ChildNode) =>
    isTag(node) && node.name === 'blockquote' && plainText([node]).includes(STAYS);
  const rest = toHtml(parseHtml(html).filter((node) => !isKept(node)));
  return hasText(rest) ? rest : '';
}

/** Notes without their parts that stay in Noterra. */
export const withoutKeptParts = (notes: MeetingNote[] | null | undefined) =>
  (notes ?? []).map((note) => ({ ...note, combinedNote: withoutKept(note.combinedNote ?? '') }));

const countMarks = (html: string) => html.split(STAYS).length;

/** Rewritten text, marked again if it lost the mark of a sample talk or of documents. */
export function keepMark(before: string, after: string): string {
  const [line] = MARK_OF_ALL.exec(before) ?? [];
  if (line) return MARK_OF_ALL.test(after) ? after : line + after;
  if (!before.includes(STAYS)) return after;
  const isLost = countMarks(withoutKept(after)) > 1 || countMarks(after) < countMarks(before);
  const isMoved = !hasText(withoutKept(before)) && hasText(withoutKept(after));
  return isLost || isMoved ? keptHere('attached documents', after) : after;
}

/** Text of a note for people's records: without what was made of a sample talk, of documents, or of nothing. */
export function ownText({ manualNote, combinedNote }: MeetingNote): string {
  const text = withoutKept(combinedNote ?? '');
  if (text.includes(STAYS)) return manualNote ?? '';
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
    unwritten: [],
    speechData: texts.isSample ? null : texts.speechData,
  };
}
