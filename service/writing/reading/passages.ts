import type { MeetingDetails, TranscriptSegment } from '../../../src/meetings/meeting-details.ts';
import {
  blocksOf,
  parseHtml,
  plainText,
  readableText,
  sentencesOf,
  splitSentences,
} from '../../texts/html.ts';
import { type Line, textOf } from '../../texts/read-document.ts';
import { wasSaid } from '../../transcripts/notices.ts';
import { saysNothing, UNSORTED } from './empty-notes.ts';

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
  /** Name of the member who held the meeting. */
  hostName?: string;
  startTime?: string;
  /** Name of the linked record; a company may follow it in brackets. Without one, the person behind a number that was called. */
  contactName?: string;
  contactType?: 'candidate' | 'contact' | 'job';
  /** Languages in which the meeting may be held, as two letters. */
  languages?: string[];
  /** Name of the person with whom the meeting was held, where it is known. */
  guestName?: string;
  /** Name of the linked job. */
  jobName?: string;
  attached?: AttachedDocument[];
  /** Countries in which the meeting may be at home, the likeliest first. They tell which money is meant. */
  countries?: string[];
  /** Country of the member who held the meeting. */
  countryOfHost?: string;
  /** The same, where members have typed notes. Without a currency, they type its money. */
  countryOfTyped?: string;
  /** Lines that were only guessed, for a model, which can tell by the others what was meant. `speechData` says “[unclear]” there. */
  guesses?: TranscriptSegment[];
  /** Whether the linked person is only spoken of, as in a reference check. What the guest tells of themselves isn't theirs. */
  isGuestAbsent?: boolean;
  /** Whether the linked person is a contact, who may as well be the one that tells of somebody. */
  isContact?: boolean;
  /** Whether the talk is a sample, in which nobody speaks who was in the meeting. */
  isSample?: boolean;
}

export interface WrittenSentence {
  category: string;
  text: string;
}

/** Limit for reading a note, in characters with markup. No note of people is longer. */
const LONGEST_READING = 100_000;

/** Sentences of the notes, each with its category. */
export function notesOf({ meetingNotes }: MeetingTexts): WrittenSentence[] {
  const notes = (meetingNotes ?? []).filter(({ combinedNote }) => !saysNothing(combinedNote));
  return notes.flatMap(({ name, combinedNote }) =>
    blocksOf(parseHtml((combinedNote ?? '').replace(UNSORTED, '').slice(0, LONGEST_READING)))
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

/** Whether the person with whom a meeting is linked is known to speak in it. Where nobody does, it tells of them by what is typed. */
export function isGuestHeard(meeting: TeamTexts): boolean {
  const said = speechOf(meeting);
  return said.length === 0 || said.some(({ speaker }) => speaker !== '' && speaker === meeting.guestName);
}

/** Notes with their titles, for a model to read. */
export const notesText = ({ meetingNotes }: MeetingTexts): string =>
  (meetingNotes ?? [])
    .filter(({ combinedNote }) => combinedNote)
    .map(({ name, combinedNote }) => `${name}:\n${readableText(combinedNote ?? '')}`)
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
