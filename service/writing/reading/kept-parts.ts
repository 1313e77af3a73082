import { type ChildNode, isTag } from 'domhandler';
import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { hasText } from '../../../src/ui/text.ts';
import { escapeHtml, parseHtml, plainText, toHtml } from '../../texts/html.ts';
import { withoutReason } from './empty-notes.ts';
import type { TeamTexts } from './passages.ts';

const STAYS = ', which stays in Noterra';
const IS_KEPT = /, which stays? in Noterra/;

/** First line of notes that were made of a sample talk. */
export const FROM_SAMPLE = `<p>From a sample talk${STAYS}:</p>`;

/**
 * End of a first line that earlier versions wrote above notes that somebody was to check. These still stay in Noterra until the line
 * is deleted.
 */
const UNTIL_DELETED = ' until you delete this line:</p>';

/** Line that keeps a whole note in Noterra. */
const MARK_OF_ALL = new RegExp(`${FROM_SAMPLE}|<p>[^<>]*${IS_KEPT.source}${UNTIL_DELETED}`);

/** Whether any of the notes has such a line. */
export const isAnyToCheck = (notes: MeetingNote[] | null | undefined): boolean =>
  (notes ?? []).some(({ combinedNote }) => combinedNote?.includes(UNTIL_DELETED));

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
  return withoutReason(text);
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
  return { ...texts, meetingNotes, attached: [], speechData: texts.isSample ? null : texts.speechData };
}
