import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import { plainText, splitSentences } from '../../texts/html.ts';
import { readRequest } from '../reading/read-request.ts';
import {
  type MarkedSentence,
  type MarkedTalk,
  OVERVIEW,
  readMarked,
  readMarkedFile,
} from '../sorting/marked.ts';
import { type OtherTalk, readOtherFile, readOtherTalks } from '../sorting/other-talks.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { CURES, explain } from './explain-note.ts';
import { emptyNote } from './fit-notes.ts';
import { writeNote } from './write-note.ts';

// Shows which notes the plain rules write of talks from which nothing was learned, what is in the wrong one, and what they miss:
// `npx node service/writing/notes/measure-notes.ts`, or the same of a file with marked talks. With `--why FILE` it tells of each sentence
// of your own talk, a transcript as it is copied from a meeting, how it was read and what decided.

export const readUnseen = () => readMarked(new URL('../sorting/unseen/', import.meta.url));

/** Line of a note, with the place of its category. */
interface NoteLine {
  category: number;
  text: string;
}

/** Meeting with a talk as a machine hears it. */
const toMeeting = (
  notes: { name: string; prompt: string }[],
  lines: { speaker: string; text: string }[],
  teamNames: string[] = [],
) => ({
  meetingNotes: notes.map(emptyNote),
  speechData: lines.map((line, index) => ({ ...line, start: index * 9000, end: index * 9000 + 8000 })),
  teamNames,
});

/** The same where nobody is named, and a line may hold the words of two people. */
export const toUnnamed = ({ categories, sentences }: Omit<MarkedTalk, 'values'>) =>
  toMeeting(
    categories,
    [...Map.groupBy(sentences, ({ line }) => line).values()].map((own) => ({
      speaker: '',
      text: own.map(({ text }) => text).join(' '),
    })),
  );

/** Texts of all notes of a meeting. */
async function writeNotes(meeting: ReturnType<typeof toMeeting>): Promise<string[]> {
  const written = meeting.meetingNotes.map((note) => writeNote({ settings: {} }, note, meeting));
  return (await Promise.all(written)).map(plainText);
}

/** Lines of all notes of a talk. */
export async function writeLines(talk: Omit<MarkedTalk, 'values'>): Promise<NoteLine[]> {
  const lines = (await writeNotes(toUnnamed(talk))).map((text) => text.split('\n'));
  return lines
    .flatMap((own, category) => own.map((text) => ({ category, text })))
    .filter(({ text }) => text.startsWith('•'));
}

/** The end of a sentence, as it is quoted whatever fillers it begins with. */
const endOf = ({ text }: MarkedSentence) => text.slice(-20);

const SMALL_TALK = subjectAt('Small talk');
const isChat = ({ subject, worth, isQuestion }: MarkedSentence) =>
  subject === SMALL_TALK && worth === 0 && !isQuestion;
/** Most words of small talk that nobody minds at the end of a line. */
const MOST_CHAT = 6;

/** Sentences of a line, which stand side by side in the talk. */
function sentencesIn({ text }: NoteLine, sentences: MarkedSentence[]): [first: number, last: number] {
  const isHeld = (place: number) => sentences[place] !== undefined && text.includes(endOf(sentences[place]));
  const held = [...sentences.keys()].filter(isHeld);
  let first = held.toSorted((a, b) => sentences[b]!.text.length - sentences[a]!.text.length)[0] ?? 0;
  let last = first;
  while (isHeld(first - 1)) first--;
  while (isHeld(last + 1)) last++;
  return [first, last];
}

/** What somebody who sends a note would have to mend in its lines. */
function faultsIn(lines: NoteLine[], { sentences, categories }: MarkedTalk): Map<NoteLine, string> {
  const { category } = lines[0]!;
  const isOverview = categories[category]!.about.includes(OVERVIEW);
  const spans = lines.map((line) => sentencesIn(line, sentences));
  const isHeld = (place: number) => spans.some(([first, last]) => first <= place && place <= last);
  /** Whether the next sentence in a direction that is no small talk stands in the note, too. */
  const isBeside = (place: number, step: 1 | -1) => {
    let beside = place + step;
    while (sentences[beside] && isChat(sentences[beside]!) && !isHeld(beside)) beside += step;
    return !sentences[beside] || isHeld(beside);
  };
  const fits = ({ categories: fitting }: MarkedSentence) => isOverview || fitting.includes(category);

  const faultOf = ([first, last]: [number, number]): string | undefined => {
    const own = sentences.slice(first, last + 1);
    const told = own.filter(({ worth }) => worth > 0);
    if (sentences[first]!.needs.before && !isBeside(first, -1)) return 'torn from what was said before';
    if (sentences[last]!.needs.after && !isBeside(last, 1)) return 'torn from what was said next';
    // What belongs to the line before stands well behind it.
    const stray = told.find((one) => !fits(one) && !one.needs.before);
    if (stray || (!told.some(fits) && !sentences[first]!.needs.before)) return 'belongs elsewhere';
    const end = own.slice(own.findLastIndex((one) => !isChat(one)) + 1);
    if (end.some(({ text }) => text.split(' ').length > MOST_CHAT)) return 'ends in small talk';
    return undefined;
  };
  return new Map(
    lines.flatMap((line, at) => {
      const fault = faultOf(spans[at]!);
      return fault ? [[line, fault] as const] : [];
    }),
  );
}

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
  // Only some talks tell what belongs together.
  const isMarked = talk.sentences.some(({ needs }) => needs.before || needs.after);
  const notes = isMarked ? [...Map.groupBy(lines, ({ category }) => category).values()] : [];
  const faults = new Map(notes.flatMap((own) => [...faultsIn(own, talk)]));
  const clean = notes.filter((own) => !own.some((line) => faults.has(line)));
  return { lines, facts, missing, misplaced, faults, notes, clean };
}

/** Talks of kinds that nobody has taught, whose notes are not sorted. */
export const readUnseenOthers = () => readOtherTalks(new URL('../sorting/unseen-others/', import.meta.url));

/** Notes of such a talk, and which of its facts they lack. */
export async function measureOther({ team, notes, lines, facts }: OtherTalk) {
  const texts = await writeNotes(toMeeting(notes, lines, team));
  return { texts, missing: facts.filter((fact) => !texts.some((text) => text.includes(fact.slice(-20)))) };
}

/** Notes of a talk of which nothing says what belongs in them. */
const USUAL_NOTES = ['Summary', 'Experience', 'Motivation', 'Salary and Notice', 'Next steps'].map(
  (name) => ({ name, prompt: '' }),
);

/** Where each sentence of a transcript stands, and how that came; or only of those before which there is a "*". */
async function explainAll({ team, notes, lines, facts }: OtherTalk): Promise<string[]> {
  const meeting = toMeeting(notes.length > 0 ? notes : USUAL_NOTES, lines, team);
  const texts = await writeNotes(meeting);
  return lines.flatMap(({ text: said }, line) =>
    splitSentences(said)
      .filter((text) => text && (facts.length === 0 || facts.includes(text)))
      .flatMap((text) => {
        const holders = meeting.meetingNotes.filter((_, at) => texts[at]!.includes(text.slice(-20)));
        const names = holders.map(({ name }) => `“${name}”`).join(' and ');
        const itsNote = holders.at(-1) ?? meeting.meetingNotes[0]!;
        const isWritten = holders.length > 0;
        return [
          `In ${names || 'no note'}: ${text}`,
          ...explain({ text, line, isWritten }, itsNote, meeting).map((reason) => `    ${reason}`),
        ];
      }),
  );
}

if (import.meta.main) {
  const { values, positionals } = parseArgs({
    options: { why: { type: 'boolean' } },
    allowPositionals: true,
  });
  const file = positionals[0] === undefined ? undefined : pathToFileURL(path.resolve(positionals[0]));
  if (file && values.why) {
    for (const talk of readOtherFile(file)) console.log((await explainAll(talk)).join('\n'));
    console.log(`\n${CURES}`);
    process.exit();
  }

  const others = { facts: 0, missing: 0 };
  for (const talk of file ? [] : readUnseenOthers()) {
    const { texts, missing } = await measureOther(talk);
    console.log(`\n=== ${talk.title}`);
    for (const [place, { name }] of talk.notes.entries()) console.log(`${name}\n${texts[place]}`);
    for (const fact of missing) console.log(`Missing: ${fact}`);
    others.facts += talk.facts.length;
    others.missing += missing.length;
  }

  const sums = { facts: 0, missing: 0, lines: 0, misplaced: 0, notes: 0, clean: 0 };
  for (const talk of file ? readMarkedFile(file) : readUnseen()) {
    const one = await measure(talk);
    console.log(`\n=== Talk with a ${talk.side}`);
    for (const [place, { name }] of talk.categories.entries()) {
      const lines = one.lines.filter(({ category }) => category === place);
      console.log(name);
      for (const line of lines) {
        const fault = one.faults.get(line) ?? (one.misplaced.includes(line) ? 'misplaced' : undefined);
        console.log(line.text + (fault ? ` (${fault})` : ''));
      }
    }
    for (const { text } of one.missing) console.log(`Missing: ${text}`);
    for (const part of ['facts', 'missing', 'lines', 'misplaced', 'notes', 'clean'] as const)
      sums[part] += one[part].length;
  }
  const share = (part: number, all: number) => `${part} of ${all} (${((100 * part) / all).toFixed(1)} %)`;
  console.log(
    `\nMisplaced lines: ${share(sums.misplaced, sums.lines)}. Missing facts: ${share(sums.missing, sums.facts)}.`,
  );
  if (sums.notes > 0) console.log(`Notes without a bad line: ${share(sums.clean, sums.notes)}.`);
  if (!file) console.log(`Missing facts of other kinds of talks: ${share(others.missing, others.facts)}.`);
}
