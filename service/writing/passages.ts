import { type ChildNode, isTag } from 'domhandler';
import type { MeetingDetails, MeetingNote, TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { formatTime } from '../../src/ui/dates.ts';
import { hasText } from '../../src/ui/text.ts';
import { blocksOf, escapeHtml, parseHtml, plainText, sentencesOf, splitSentences, toHtml } from './html.ts';
import { type Line, textOf } from './read-document.ts';

/** Notes and transcript of a meeting. */
export type MeetingTexts = Pick<MeetingDetails, 'meetingNotes' | 'speechData'>;

/** Document that is attached to a meeting. */
export interface AttachedDocument {
  name: string;
  lines: Line[];
}

/** Texts of a meeting with the names of the team's members, by which their words are known from a candidate's. */
export interface TeamTexts extends MeetingTexts {
  teamNames: string[];
  attached?: AttachedDocument[];
  /** Whether the talk is a sample, in which nobody speaks who was in the meeting. */
  isSample?: boolean;
}

const STAYS = ', which stays in Noterra';
const SAMPLE_MARK = `From a sample talk${STAYS}`;

/** First line of notes that were made of a sample talk. */
export const FROM_SAMPLE = `<p>${SAMPLE_MARK}:</p>`;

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
  if (before.includes(SAMPLE_MARK)) return after.includes(SAMPLE_MARK) ? after : FROM_SAMPLE + after;
  if (!before.includes(STAYS)) return after;
  const isLost = countMarks(withoutKept(after)) > 1 || countMarks(after) < countMarks(before);
  const isMoved = !hasText(withoutKept(before)) && hasText(withoutKept(after));
  return isLost || isMoved ? keptHere('attached documents', after) : after;
}

/** Text of a note for people's records: without what was made of a sample talk, of documents, or of nothing. */
export function ownText({ manualNote, combinedNote }: MeetingNote): string {
  const text = withoutKept(combinedNote ?? '');
  if (text.includes(STAYS)) return manualNote ?? '';
  return text === NOTHING_FOUND ? '' : text;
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

/** Notices that stand in a missing transcript's place. */
export const LATE_TRANSCRIPT =
  'The transcript will appear here by itself: this recording has not been heard yet.';
export const REFUSED_TRANSCRIPT = 'This recording has no transcript: its sound could not be read.';

/** What was heard so far of a recording, and the notice that more will come. Lengths are in seconds. */
export function stillListening({
  lines,
  until,
  duration,
}: {
  lines: TranscriptSegment[];
  until: number;
  duration: number;
}): TranscriptSegment[] {
  const text = 'Noterra is still listening. The rest appears here by itself.';
  const end = { start: until * 1000, end: duration * 1000 };
  return [...lines, { speaker: 'Noterra', text, ...end, isNotice: true }];
}

/** Whether a line was said, and is no notice. */
export const wasSaid = ({ isNotice }: TranscriptSegment): boolean => !isNotice;

/** Note in which plain rules had nothing to write. */
export const NOTHING_FOUND = '<p>Nothing was found on this in the transcript.</p>';

export interface WrittenSentence {
  category: string;
  text: string;
}

/** Limit for reading a note, in characters with markup. No note of people is longer. */
const LONGEST_READING = 100_000;

/** Sentences of the notes, each with its category. */
export function notesOf({ meetingNotes }: MeetingTexts): WrittenSentence[] {
  const notes = (meetingNotes ?? []).filter(({ combinedNote }) => combinedNote !== NOTHING_FOUND);
  return notes.flatMap(({ name, combinedNote }) =>
    blocksOf(parseHtml((combinedNote ?? '').slice(0, LONGEST_READING)))
      .flatMap((block) => (block.name === 'p' ? sentencesOf(block.children) : [[block]]))
      .flatMap((words) => plainText(words).split('\n'))
      .map((line) => ({ category: name, text: line.replace(/^• /, '') }))
      // A line such as "In the words of Dan:" says nothing by itself.
      .filter(({ text }) => text !== '' && !text.endsWith(':')),
  );
}

/** Lines of the transcript, without notices. */
export const speechOf = ({ speechData }: MeetingTexts): TranscriptSegment[] =>
  (speechData ?? []).filter(wasSaid);

/** Transcript for a model to read. */
export const transcriptText = (meeting: MeetingTexts): string =>
  speechOf(meeting)
    .map(({ start, speaker, text }) => `${formatTime(start / 1000)} ${speaker && `${speaker}: `}${text}`)
    .join('\n');

/** Notes with their titles, for a model to read. */
export const notesText = ({ meetingNotes }: MeetingTexts): string =>
  (meetingNotes ?? [])
    .filter(({ combinedNote }) => combinedNote)
    .map(({ name, combinedNote }) => `${name}:\n${plainText(combinedNote ?? '')}`)
    .join('\n\n');

/** Limit for all documents that a model reads beside a talk, in characters. */
const LONGEST_DOCUMENTS = 30_000;

/** Attached documents with their names, for a model to read. */
export function attachedText({ attached = [] }: Pick<TeamTexts, 'attached'>): string {
  const longest = Math.floor(LONGEST_DOCUMENTS / attached.length);
  return attached.map(({ name, lines }) => `${name}:\n${textOf(lines).slice(0, longest)}`).join('\n\n');
}

const LONGEST_SENTENCE = 250;

/** Sentences of a document under their headings, without which many say little. */
export function sentencesIn({ lines }: AttachedDocument): { heading: string; text: string }[] {
  let heading = '';
  return lines.flatMap((line, index) => {
    const isTitle = index === 0 && lines[1]?.isHeading;
    if (line.isHeading && !isTitle) {
      heading = line.text;
      return [];
    }
    const isShort = line.text.length <= LONGEST_SENTENCE;
    return (isShort ? [line.text] : splitSentences(line.text)).map((sentence) => {
      const text = heading ? `${heading}: ${sentence}` : sentence;
      const isLong = text.length > LONGEST_SENTENCE;
      return { heading, text: isLong ? `${text.slice(0, LONGEST_SENTENCE).trimEnd()}…` : text };
    });
  });
}

/** Words that don't tell what a question is about. */
const COMMON_WORDS = new Set(
  `a about after all also am an and any are as at be been but by can candidate change client could date did do
  does each else for from give had has have he her him his how i if in into is it its just know like list many
  me meeting mention more much my name of on or our out please s said say sentence she should so some summarise
  summarize summary t talk tell than that the their them then there these they thing this three to too two us
  want was we were what when which who will with would write you your`.split(/\s+/),
);

/** Stem of a word, so that "starting", "starts" and "start" are one. */
const stemOf = (word: string) =>
  word.length > 4 ? word.replace(/ies$/, 'y').replace(/(?:ing|ed|es|s|e)$/, '') : word;

const COMMON_STEMS = new Set([...COMMON_WORDS].map(stemOf));

/** Other names of documents, by their stems. */
const DOCUMENTS = new Map([
  ['cv', 'resum'],
  ['résumé', 'resum'],
  ['attach', 'document'],
  ['attachment', 'document'],
]);

/** Stems of a text's words, without the common ones. */
export function tellingWords(text: string): Set<string> {
  const words = text.toLowerCase().match(/[$€£]|[\p{L}\p{N}]+/gu) ?? [];
  const telling = words.filter((word) => !COMMON_WORDS.has(word)).map(stemOf);
  return new Set(
    telling.filter((stem) => !COMMON_STEMS.has(stem)).map((stem) => DOCUMENTS.get(stem) ?? stem),
  );
}
