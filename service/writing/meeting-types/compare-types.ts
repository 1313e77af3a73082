import { splitSentences } from '../../texts/html.ts';
import { emptyNote } from '../notes/categories.ts';
import { isOfKnownKind } from '../notes/note-from-talk.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { readRemarks, worthOf } from '../reading/remarks.ts';
import { tellingWords } from '../reading/telling-words.ts';
import { readCategory, sortTalk } from '../sorting/sort-talk.ts';
import { OF_SIDES, SIDES, type Side, SUBJECTS } from '../sorting/subjects.ts';

/** Type of meetings, with the titles and prompts of its notes and its script, as HTML or plain text. */
export interface TypeWords {
  name: string;
  notes: { name: string; prompt: string }[];
  script: string;
}

/** Type that fits, by its place in the list, and how sure that is in percent. */
export interface FoundType {
  index: number;
  percent: number;
}

/** Least share of a talk, or of what a type asks for, that must belong to one side. */
const LEAST_SHARE = 0.6;
/** Least certainty, and the most, as nothing is quite certain that was only compared. */
const [LEAST_PERCENT, MOST_PERCENT] = [60, 95];

/** Least that must have been told. A voicemail or a call that broke off is of no type. */
const LEAST_TOLD = 2;

const sum = (numbers: number[]) => numbers.reduce((all, number) => all + number, 0);

/** Side to which subjects belong; undefined where they would fit several. */
function sideOf(weights: number[]): Side | undefined {
  const sizes = OF_SIDES.map((subjects) => sum(subjects.map((place) => weights[place]!)));
  const most = Math.max(...sizes);
  return most > 0 && most / sum(sizes) > LEAST_SHARE ? SIDES[sizes.indexOf(most)] : undefined;
}

/** Subjects that a type's notes ask for. */
function wantedBy({ name, notes }: TypeWords): number[] {
  const asked = [{ name, prompt: '' }, ...notes].map((note) => readCategory(note.name, note.prompt).subjects);
  return SUBJECTS.map((_, place) => Math.max(...asked.map((subjects) => subjects[place]!)));
}

/**
 * Share of a type's own words that were said, so that a long script is worth no more than a short one. Words that most types
 * have tell nothing.
 */
function compareWords(types: TypeWords[], said: string): number[] {
  const known = tellingWords(said);
  const words = types.map(({ name, notes, script }) =>
    tellingWords([name, ...notes.flatMap((note) => [note.name, note.prompt]), script].join(' ')),
  );
  const counts = new Map<string, number>();
  for (const word of words.flatMap((own) => [...own])) counts.set(word, (counts.get(word) ?? 0) + 1);
  return words.map((own) => {
    const telling = [...own].filter((word) => counts.get(word)! <= types.length / 2);
    const shared = telling.filter((word) => known.has(word)).length;
    return shared / (telling.length || 1);
  });
}

/**
 * Finds the type that asks for what was spoken of: one for the same people, with the most subjects and words of the talk.
 * Undefined when none stands out.
 */
export function compareTypes(types: TypeWords[], lines: string[]): FoundType | undefined {
  const sentences = lines.flatMap((line, index) =>
    splitSentences(line).map((text) => ({ line: index, text })),
  );
  const sorted = sortTalk(sentences);
  const told = SUBJECTS.map((_, place) => sum(sorted.map((one) => one.shares[place]! * worthOf(one))));
  const side = sum(told) >= LEAST_TOLD ? sideOf(told) : undefined;
  if (!side) return undefined;
  const words = compareWords(types, lines.join('\n'));
  const scores = types.map((type, index) => {
    const wanted = wantedBy(type);
    const asked = sum(told.map((share, place) => share * wanted[place]!)) / sum(told);
    return { index, score: sideOf(wanted) === side ? asked + words[index]! : 0 };
  });
  const [best, ...others] = scores.toSorted((a, b) => b.score - a.score);
  if (!best?.score) return undefined;
  // Compared with all others, as teams have types that hardly differ.
  const average = sum(others.map(({ score }) => score)) / Math.max(others.length, 1);
  const percent = Math.round((100 * best.score) / (best.score + average));
  if (percent < LEAST_PERCENT) return undefined;
  return { index: best.index, percent: Math.min(percent, MOST_PERCENT) };
}

/** The same for a talk. None is found for one of a kind that the notes of that type wouldn't know either, such as a client's feedback. */
export function findType(types: TypeWords[], lines: string[], meeting: TeamTexts): FoundType | undefined {
  const found = compareTypes(types, lines);
  const notes = (found ? types[found.index]!.notes : []).map(emptyNote);
  return notes.length === 0 || isOfKnownKind(readRemarks(meeting), notes) ? found : undefined;
}
