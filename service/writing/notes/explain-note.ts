import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { plainText } from '../../texts/html.ts';
import { chancesOf, pickPlaces } from '../picking/pick.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { readRemarks } from '../reading/remarks.ts';
import { readCategory } from '../sorting/sort-talk.ts';
import { SUBJECTS } from '../sorting/subjects.ts';
import { isOfKnownKind } from './note-from-talk.ts';

// Tells whoever mends a note why a sentence stands in it, or doesn't. There are three causes, each with another cure: the
// sentence was misread, its notes ask for something else, or there is a limit, which no examples change.

const percent = (chance: number) => `${Math.round(100 * chance)} %`;

/** Least chance that is worth telling, and most subjects that are told. */
const [LEAST_CHANCE, MOST_SUBJECTS] = [0.1, 3];

/** The likeliest subjects, with their chances. */
const tell = (chances: number[]): string =>
  chances
    .map((chance, place) => ({ chance, label: SUBJECTS[place]!.label }))
    .filter(({ chance }) => chance >= LEAST_CHANCE)
    .sort((a, b) => b.chance - a.chance)
    .slice(0, MOST_SUBJECTS)
    .map(({ chance, label }) => `${label} ${percent(chance)}`)
    .join(', ');

/** Sentence of which is asked why it stands in a note, or doesn't. */
interface Asked {
  line: number;
  text: string;
  /** Whether the note has it. */
  isWritten: boolean;
}

/** What helps against each cause. */
export const CURES = `Misread, or in the wrong note: add talks with such sentences to service/writing/sorting/long-talks.
Titles that ask for something else: add some like these to service/writing/sorting/categories, too.
A limit: no examples change it.`;

/** How a sentence was read, and how probable it is that the note should hold it. */
export function explain(asked: Asked, note: MeetingNote, meeting: TeamTexts): string[] {
  const talk = readRemarks(meeting);
  const { sentences, sorted } = talk;
  const isSame = ({ text }: { text: string }) => text.endsWith(asked.text.slice(-20));
  const inLine = sentences.findIndex((one) => one.line === asked.line && isSame(one));
  const place = inLine >= 0 ? inLine : sentences.findIndex(isSame);
  if (place < 0) return ['Limit: it is too long for a quote'];
  const { shares, worth, tie } = sorted[place]!;
  const title = { name: note.name, prompt: plainText(note.prompt) };
  const chance = chancesOf(talk, title)[place]!;
  const isPicked = pickPlaces(talk, title).some((places) => places.includes(place));
  const isKnown = isOfKnownKind(talk, meeting.meetingNotes ?? []);
  return [
    `Read as ${tell(shares)}; worth a note: ${percent(worth[1])}; needs the one before: ${percent(tie)}`,
    `“${note.name}” asks for ${tell(readCategory(note.name, title.prompt).subjects) || 'nothing that is known'}, and should hold it: ${percent(chance)}`,
    ...(isKnown
      ? []
      : ['Limit: the talk is of an unknown kind, so that the first note has all in its order']),
    ...(isKnown && isPicked && !asked.isWritten ? ['Limit: no room beside what is worth more'] : []),
  ];
}
