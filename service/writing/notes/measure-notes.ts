import { BULLETS, EMPTY_CATEGORY } from '../../../src/meeting-types/note-category.ts';
import { plainText } from '../../texts/html.ts';
import { readRequest } from '../reading/read-request.ts';
import { type MarkedSentence, type MarkedTalk, OVERVIEW, readMarked } from '../sorting/marked.ts';
import { type OtherTalk, readOtherTalks } from '../sorting/other-talks.ts';
import { writeNote } from './write-note.ts';

// Shows which notes the plain rules write of talks from which nothing was learned, and what they miss:
// `npx node service/writing/notes/measure-notes.ts`.

export const readUnseen = () => readMarked(new URL('../sorting/unseen/', import.meta.url));

const toNote = ({ name, prompt }: { name: string; prompt: string }) => ({
  ...EMPTY_CATEGORY,
  $id: name,
  name,
  prompt,
  detailLevel: BULLETS,
  manualNote: null,
  combinedNote: null,
});

/** Line of a note, with the place of its category. */
interface NoteLine {
  category: number;
  text: string;
}

/** Lines of all notes of a talk as a machine hears it: nobody is named, and a line may hold the words of two people. */
export async function writeLines({ categories, sentences }: Omit<MarkedTalk, 'values'>): Promise<NoteLine[]> {
  const meetingNotes = categories.map(toNote);
  const lines = [...Map.groupBy(sentences, ({ line }) => line).values()];
  const speechData = lines.map((own, index) => ({
    speaker: '',
    text: own.map(({ text }) => text).join(' '),
    start: index * 9000,
    end: index * 9000 + 8000,
  }));
  const meeting = { meetingNotes, speechData, teamNames: [] };
  const notes = meetingNotes.map(async (note, category) => {
    const text = plainText(await writeNote({ settings: {} }, note, meeting));
    const quotes = text.split('\n').filter((line) => line.startsWith('•'));
    return quotes.map((line) => ({ category, text: line }));
  });
  return (await Promise.all(notes)).flat();
}

/** The end of a sentence, as it is quoted whatever fillers it begins with. */
const endOf = ({ text }: MarkedSentence) => text.slice(-20);

/** What notes hold of a talk's facts, and which of their lines nobody would write where they stand. */
export async function measure(talk: MarkedTalk) {
  const lines = await writeLines(talk);
  // A note of three lines can't hold all that would fit in it.
  const isShort = talk.categories.map(({ prompt }) => readRequest(prompt).most.lines !== undefined);
  const facts = talk.sentences.filter(
    ({ worth, categories }) => worth > 1 && categories.some((place) => !isShort[place]),
  );
  const isIn = (sentence: MarkedSentence, { category, text }: NoteLine) =>
    text.includes(endOf(sentence)) && sentence.categories.includes(category);
  const missing = facts.filter((fact) => !lines.some((line) => isIn(fact, line)));
  const misplaced = lines.filter((line) => {
    const isOverview = talk.categories[line.category]!.about.includes(OVERVIEW);
    return !talk.sentences.some(
      (sentence) =>
        isIn(sentence, line) || (isOverview && sentence.worth > 0 && line.text.includes(endOf(sentence))),
    );
  });
  return { lines, facts, missing, misplaced };
}

/** Talks of kinds that nobody has taught, whose notes are not sorted. */
export const readUnseenOthers = () => readOtherTalks(new URL('../sorting/unseen-others/', import.meta.url));

/** Notes of such a talk, and which of its facts they lack. */
export async function measureOther({ team, notes, lines, facts }: OtherTalk) {
  const speechData = lines.map((line, index) => ({ ...line, start: index * 9000, end: index * 9000 + 8000 }));
  const meetingNotes = notes.map(toNote);
  const meeting = { meetingNotes, speechData, teamNames: team };
  const written = meetingNotes.map((note) => writeNote({ settings: {} }, note, meeting));
  const texts = (await Promise.all(written)).map(plainText);
  return { texts, missing: facts.filter((fact) => !texts.some((text) => text.includes(fact.slice(-20)))) };
}

if (import.meta.main) {
  const others = { facts: 0, missing: 0 };
  for (const talk of readUnseenOthers()) {
    const { texts, missing } = await measureOther(talk);
    console.log(`\n=== ${talk.title}`);
    for (const [place, { name }] of talk.notes.entries()) console.log(`${name}\n${texts[place]}`);
    for (const fact of missing) console.log(`Missing: ${fact}`);
    others.facts += talk.facts.length;
    others.missing += missing.length;
  }

  const sums = { facts: 0, found: 0, lines: 0, misplaced: 0 };
  for (const talk of readUnseen()) {
    const one = await measure(talk);
    console.log(`\n=== Talk with a ${talk.side}`);
    for (const [place, { name }] of talk.categories.entries()) {
      const own = one.lines.filter(({ category }) => category === place);
      console.log(
        [name, ...own.map((line) => line.text + (one.misplaced.includes(line) ? ' (misplaced)' : ''))].join(
          '\n',
        ),
      );
    }
    for (const { text } of one.missing) console.log(`Missing: ${text}`);
    sums.facts += one.facts.length;
    sums.found += one.facts.length - one.missing.length;
    sums.lines += one.lines.length;
    sums.misplaced += one.misplaced.length;
  }
  const percent = (part: number, all: number) => `${Math.round((100 * part) / all)} %`;
  console.log(
    `\nFound ${percent(sums.found, sums.facts)} of ${sums.facts} facts. Misplaced: ${percent(sums.misplaced, sums.lines)} of the lines.`,
  );
  console.log(
    `Of other kinds of talks: found ${percent(others.facts - others.missing, others.facts)} of ${others.facts} facts.`,
  );
}
