import { readdirSync, readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { BULLETS } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { plainText } from './html.ts';
import { writeNote } from './write-note.ts';

/** Something that was said, as a pattern, with the names of the notes that it belongs in, or has no place in. */
interface Expected {
  says: string;
  in: string[];
}

/** Talk as a machine hears it: nobody is named, and a line may hold the words of two people. */
interface Talk {
  categories: { name: string; prompt: string }[];
  lines: string[];
  facts: Expected[];
  never: Expected[];
}

const FOLDER = new URL('./talks/', import.meta.url);

const heard = (lines: string[]) =>
  lines.map((text, index) => ({ speaker: '', text, start: index * 9000, end: index * 9000 + 8000 }));

/** Lines of all notes that plain rules write of a talk, each with its note's name. */
async function writeLines({ categories, lines }: Pick<Talk, 'categories' | 'lines'>) {
  const meetingNotes = categories.map(({ name, prompt }) => makeNote(name, { prompt, detailLevel: BULLETS }));
  const meeting = { meetingNotes, speechData: heard(lines), teamNames: [] };
  const written = await Promise.all(
    meetingNotes.map(async (note) => {
      const text = plainText(await writeNote({ settings: {} }, note, meeting));
      return text.split('\n').flatMap((line) => (line.startsWith('•') ? { name: note.name, line } : []));
    }),
  );
  return written.flat();
}

test('notes hold what was said, where it belongs', async () => {
  const facts: string[] = [];
  const missing: string[] = [];
  const misplaced: string[] = [];
  let count = 0;
  for (const file of readdirSync(FOLDER)) {
    const talk: Talk = JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8'));
    const lines = await writeLines(talk);
    const find = ({ says, in: names }: Expected) =>
      lines.filter(({ name, line }) => names.includes(name) && new RegExp(says, 'i').test(line));
    count += lines.length;
    facts.push(...talk.facts.map(({ says }) => says));
    missing.push(...talk.facts.flatMap((fact) => (find(fact).length === 0 ? [`${file}: ${fact.says}`] : [])));
    misplaced.push(...talk.never.flatMap(find).map(({ name, line }) => `${file}, ${name}: ${line}`));
  }
  expect(1 - missing.length / facts.length, `Missing:\n${missing.join('\n')}`).toBeGreaterThan(0.85);
  expect(misplaced.length / count, `Misplaced:\n${misplaced.join('\n')}`).toBeLessThan(0.1);
});

test('an hour of talk gives notes that are read in a minute or so', async () => {
  const talks = readdirSync(FOLDER).map(
    (file): Talk => JSON.parse(readFileSync(new URL(file, FOLDER), 'utf8')),
  );
  const { categories } = talks.find(({ categories: [first] }) => first?.name === 'Summary')!;
  const all = talks.flatMap(({ lines }) => lines);
  const written = await writeLines({ categories, lines: [...all, ...all] });
  const words = written.flatMap(({ line }) => line.split(' '));
  expect(words.length).toBeGreaterThan(200);
  expect(words.length).toBeLessThan(400);
});
