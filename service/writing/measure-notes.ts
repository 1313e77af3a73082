import { readdirSync, readFileSync } from 'node:fs';
import { BULLETS, EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import { plainText } from './html.ts';
import { writeNote } from './write-note.ts';

// Shows which notes the plain rules write of the talks in `talks`, and what they miss: `node service/writing/measure-notes.ts`.
// No example in `subjects.ts` comes from these talks, so that they tell how others will fare.

/** Something that was said, as a pattern, with the names of the notes that it belongs in, or has no place in. */
interface Place {
  says: string;
  in: string[];
}

/** Talk as a machine hears it: nobody is named, and a line may hold the words of two people. */
interface Talk {
  categories: { name: string; prompt: string }[];
  lines: string[];
  facts: Place[];
  never: Place[];
}

const FOLDER = new URL('./talks/', import.meta.url);

export const readTalks = () =>
  readdirSync(FOLDER).map((file) => ({
    file,
    talk: JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8')) as Talk,
  }));

/** Lines of all notes of a talk, each with its note's name. */
export async function writeLines({ categories, lines }: Pick<Talk, 'categories' | 'lines'>) {
  const meetingNotes = categories.map(({ name, prompt }) => ({
    ...EMPTY_CATEGORY,
    $id: name,
    name,
    prompt,
    detailLevel: BULLETS,
    manualNote: null,
    combinedNote: null,
  }));
  const speechData = lines.map((text, index) => ({
    speaker: '',
    text,
    start: index * 9000,
    end: index * 9000 + 8000,
  }));
  const meeting = { meetingNotes, speechData, teamNames: [] };
  const notes = meetingNotes.map(async (note) => {
    const text = plainText(await writeNote({ settings: {} }, note, meeting));
    const quotes = text.split('\n').filter((line) => line.startsWith('•'));
    return quotes.map((line) => ({ name: note.name, line }));
  });
  return (await Promise.all(notes)).flat();
}

/** Lines of a talk's notes, with the facts that are missing in them, and the lines that have no place where they stand. */
export async function measure(talk: Talk) {
  const lines = await writeLines(talk);
  const find = ({ says, in: names }: Place) =>
    lines.filter(({ name, line }) => names.includes(name) && new RegExp(says, 'i').test(line));
  const missing = talk.facts.filter((fact) => find(fact).length === 0).map(({ says }) => says);
  return { lines, missing, misplaced: talk.never.flatMap(find) };
}

if (import.meta.main) {
  let [facts, found] = [0, 0];
  for (const { file, talk } of readTalks()) {
    const { lines, missing, misplaced } = await measure(talk);
    facts += talk.facts.length;
    found += talk.facts.length - missing.length;
    const notes = [...Map.groupBy(lines, ({ name }) => name)].map(
      ([name, own]) => `${name}\n${own.map(({ line }) => line).join('\n')}`,
    );
    console.log(`\n=== ${file}\n${notes.join('\n')}`);
    if (missing.length > 0) console.log('Missing:', missing);
    if (misplaced.length > 0) console.log('Misplaced:', misplaced);
  }
  console.log(`\nFound ${found} of ${facts} facts.`);
}
