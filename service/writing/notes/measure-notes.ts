import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { parseArgs } from 'node:util';
import { plainText, splitSentences } from '../../texts/html.ts';
import { readRequest } from '../reading/read-request.ts';
import { type MarkedSentence, type MarkedTalk, readMarked, readMarkedFile, TEAM } from '../sorting/marked.ts';
import { type OtherTalk, readOtherFile, readOtherTalks } from '../sorting/other-talks.ts';
import { subjectAt } from '../sorting/subjects.ts';
import { emptyNote } from './categories.ts';
import { CURES, explain } from './explain-note.ts';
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

/** Names of the voices in marked talks. */
const NAMES: Record<string, string> = { [TEAM]: 'Eva Lind', g: 'Robin Gray', h: 'Sam Hill', i: 'Kim Dean' };

/** The same as a machine hears it that tells voices apart. */
function toNamed({ categories, sentences }: Pick<MarkedTalk, 'categories' | 'sentences'>) {
  const lines: { line: number; voice: string; text: string }[] = [];
  for (const { line, voice, text } of sentences) {
    const last = lines.at(-1);
    if (last?.line === line && last.voice === voice) last.text += ` ${text}`;
    else lines.push({ line, voice, text });
  }
  const named = lines.map(({ voice, text }) => ({ speaker: NAMES[voice] ?? 'Jo Penn', text }));
  return { ...toMeeting(categories, named, [NAMES[TEAM]!]), guestName: NAMES.g };
}

/** Texts of all notes of a meeting. */
async function writeNotes(meeting: ReturnType<typeof toMeeting>): Promise<string[]> {
  const written = meeting.meetingNotes.map((note) => writeNote({ settings: {} }, note, meeting));
  return (await Promise.all(written)).map(plainText);
}

/** Lines of all notes of a talk. */
export async function writeLines(talk: Pick<MarkedTalk, 'categories' | 'sentences'>): Promise<NoteLine[]> {
  const lines = (await writeNotes(toNamed(talk))).map((text) => text.split('\n'));
  return lines
    .flatMap((own, category) => own.map((text) => ({ category, text })))
    .filter(({ text }) => text.includes('“'));
}

/** The end of a sentence, as it is quoted whatever fillers it begins with. */
const endOf = ({ text }: MarkedSentence) => text.slice(-20);

const SMALL_TALK = subjectAt('Small talk');
const isChat = ({ subject, worth, isQuestion }: MarkedSentence) =>
  subject === SMALL_TALK && worth === 0 && !isQuestion;
/** Most words of small talk in a row that nobody minds. */
const MOST_CHAT = 12;

/** Places of the sentences in a line, which stand side by side in the talk but for what was left out. */
function placesIn({ text }: NoteLine, sentences: MarkedSentence[]): number[] {
  const isHeld = (place: number) => text.includes(endOf(sentences[place]!));
  const held = [...sentences.keys()].filter(isHeld);
  const [longest = 0] = held.toSorted((a, b) => sentences[b]!.text.length - sentences[a]!.text.length);
  const isNear = (place: number, from: number) => Math.abs(place - from) <= FURTHEST;
  const places = [longest];
  for (const place of held.toReversed())
    if (place < longest && isNear(place, places[0]!)) places.unshift(place);
  for (const place of held) if (place > longest && isNear(place, places.at(-1)!)) places.push(place);
  return places;
}
/** How far the next sentence of a line can be where some between were left out. */
const FURTHEST = 4;

/** What of a talk's facts its notes lack, and which of their lines somebody who sends them would have to mend. */
export async function measure(talk: Pick<MarkedTalk, 'categories' | 'sentences'>) {
  const { categories, sentences } = talk;
  const lines = await writeLines(talk);
  const held = new Map(lines.map((line) => [line, placesIn(line, sentences)]));
  const placesOf = categories.map(
    (_, category) => new Set(lines.flatMap((line) => (line.category === category ? held.get(line)! : []))),
  );
  // A note of three lines can't hold all that would fit in it.
  const isShort = categories.map(({ prompt }) => readRequest(prompt).most.lines !== undefined);
  const belongs = (place: number, category: number) => sentences[place]!.categories.includes(category);

  const faultOf = (line: NoteLine): string | undefined => {
    const places = held.get(line)!;
    const own = placesOf[line.category]!;
    if (!places.some((place) => belongs(place, line.category))) return 'belongs elsewhere';
    const [first] = places as [number];
    const isTorn = sentences[first]!.needs.before && belongs(first - 1, line.category) && !own.has(first - 1);
    if (isTorn && !isChat(sentences[first - 1]!)) return 'torn from what was said before';
    let words = 0;
    for (const place of places) {
      words = isChat(sentences[place]!) ? words + sentences[place]!.text.split(' ').length : 0;
      if (words > MOST_CHAT) return 'has small talk';
    }
    return undefined;
  };
  const faults = new Map(
    lines.flatMap((line) => {
      const fault = faultOf(line);
      return fault ? [[line, fault] as const] : [];
    }),
  );

  const facts = [...sentences.keys()].filter(
    (place) =>
      sentences[place]!.worth > 1 && sentences[place]!.categories.some((category) => !isShort[category]),
  );
  const missing = facts.filter(
    (place) => !categories.some((_, at) => belongs(place, at) && placesOf[at]!.has(place)),
  );
  /** For each note, what nobody would leave out and isn't there. */
  const lacking = categories.map((_, category) =>
    isShort[category]
      ? []
      : [...sentences.keys()].filter(
          (place) =>
            sentences[place]!.worth > 2 && belongs(place, category) && !placesOf[category]!.has(place),
        ),
  );
  const notes = [...categories.keys()].filter((at) => placesOf[at]!.size > 0 || lacking[at]!.length > 0);
  const fit = notes.filter(
    (at) => lacking[at]!.length === 0 && !lines.some((line) => line.category === at && faults.has(line)),
  );
  return { lines, facts, missing, faults, lacking, notes, fit };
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

  const sums = { facts: 0, missing: 0, lines: 0, faults: 0, notes: 0, fit: 0 };
  for (const talk of file ? readMarkedFile(file) : readUnseen()) {
    const one = await measure(talk);
    console.log(`\n=== Talk with a ${talk.side}`);
    for (const [place, { name }] of talk.categories.entries()) {
      console.log(name);
      for (const line of one.lines.filter(({ category }) => category === place)) {
        const fault = one.faults.get(line);
        console.log(line.text + (fault ? ` (${fault})` : ''));
      }
      for (const at of one.lacking[place]!) console.log(`Lacking: ${talk.sentences[at]!.text}`);
    }
    for (const at of one.missing) console.log(`Missing: ${talk.sentences[at]!.text}`);
    for (const part of ['facts', 'missing', 'lines', 'notes', 'fit'] as const) sums[part] += one[part].length;
    sums.faults += one.faults.size;
  }
  const share = (part: number, all: number) => `${part} of ${all} (${((100 * part) / all).toFixed(1)} %)`;
  console.log(`\nNotes that can be sent: ${share(sums.fit, sums.notes)}.`);
  console.log(
    `Bad lines: ${share(sums.faults, sums.lines)}. Missing facts: ${share(sums.missing, sums.facts)}.`,
  );
  if (!file) console.log(`Missing facts of other kinds of talks: ${share(others.missing, others.facts)}.`);
}
