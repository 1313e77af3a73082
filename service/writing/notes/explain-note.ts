import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { LEAST_WORTH, spokenSentences } from '../reading/remarks.ts';
import { type Sorted, sortTalk } from '../sorting/sort-talk.ts';
import { SUBJECTS } from '../sorting/subjects.ts';
import { type Category, isOverview } from './fit-notes.ts';
import { shareOut } from './note-from-talk.ts';

// Tells whoever mends a note why a sentence stands in it, or doesn't. There are three causes, each with another cure: the
// sentence was misread, its notes ask for something else, or there is a limit, which no examples change.

const percent = (chance: number) => `${Math.round(100 * chance)} %`;

/** Least chance that is worth telling, and most subjects that are told. */
const [LEAST_CHANCE, MOST_SUBJECTS] = [0.1, 3];
/** Least fit of a note that is worth telling. */
const LEAST_FIT_TOLD = 0.2;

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
export const CURES = `Misread sentences: add talks with such ones to service/writing/sorting/talks.
The wrong note: add titles and prompts like these to service/writing/sorting/categories.
A limit: no examples change it.`;

/** How a sentence was read, which notes wanted it, and what decided. */
export function explain(asked: Asked, note: MeetingNote, meeting: TeamTexts): string[] {
  const sentences = spokenSentences(meeting);
  const isSame = ({ text }: { text: string }) => text.endsWith(asked.text.slice(-20));
  const inLine = sentences.findIndex((one) => one.line === asked.line && isSame(one));
  const place = inLine >= 0 ? inLine : sentences.findIndex(isSame);
  if (place < 0) return ['Limit: it is too long for a quote'];
  const sorted = sortTalk(sentences)[place]!;
  return [
    `Read as ${tell(sorted.shares)}; worth a note: ${percent(sorted.worth[1])}`,
    ...decide(asked, place, sorted, note, meeting),
  ];
}

/** The notes that wanted a sentence, the likeliest first, and what decided. */
function decide(
  { isWritten }: Asked,
  place: number,
  { shares, isQuestion }: Sorted,
  note: Category,
  meeting: TeamTexts,
): string[] {
  const { all, remarks, categories, sorting, isKnown } = shareOut(note, meeting);
  const remark = all.find(({ span: [first, last] }) => first <= place && place <= last);
  if (isQuestion) return ['Taken for a question, which stands with its answer'];
  if (!remark) return ['Taken for small talk'];
  if (!remarks.includes(remark))
    return ['Limit: of what the team says, notes have next steps and terms only'];
  if (!isKnown) return ['Limit: the talk is of an unknown kind, so that the first note has all in its order'];
  const fits = sorting.fits.get(remark);
  if (!fits && isWritten) return ['Limit: it belongs to an answer of which the note has more'];
  if (!fits) return [`Taken for worth less than ${percent(LEAST_WORTH)}`];

  const wanting = categories
    .map(({ name, subjects }, at) => ({
      name,
      ...fits[at]!,
      asked: tell(subjects.map((chance, subject) => (shares[subject]! >= LEAST_CHANCE ? chance : 0))),
      has: sorting.byNote[at]!.includes(remark),
    }))
    .filter(({ alone }) => alone >= LEAST_FIT_TOLD)
    .sort((a, b) => b.compared - a.compared);
  const reasons = wanting.map(
    ({ name, alone, compared, asked }) =>
      `“${name}” fits ${percent(alone)}, beside the others ${percent(compared)}: asks for ${asked}`,
  );
  const isHere = sorting.byNote[0]!.includes(remark) || isOverview(categories[0]!);
  if (isHere && !isWritten) return [...reasons, 'Limit: no room beside what is worth more'];
  const isHeld = wanting.some(({ has }) => has);
  return isHeld ? reasons : [...reasons, `No note fits more than ${percent(sorting.leastFit)}`];
}
