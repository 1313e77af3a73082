import { readFileSync } from 'node:fs';
import { expect, test } from 'vitest';
import { MODEL_HELPS } from '../../../src/core/model-helps.ts';
import type { FieldValue, Salary } from '../../../src/fields/fields.ts';
import { formatValue } from '../../../src/fields/format-value.ts';
import type { MeetingNote } from '../../../src/meetings/meeting-details.ts';
import { makeNote } from '../../../tests/make-note.ts';
import { fits, RECORD_FIELDS } from '../../integrations/record-fields.ts';
import { USUAL_TYPES } from '../../meeting-types/sample.ts';
import { measureTalks } from '../../speakers/measure.ts';
import { readableText } from '../../texts/html.ts';
import { readDocument } from '../../texts/read-document.ts';
import { answerQuestion } from '../chat/answer-question.ts';
import { fillTemplate } from '../documents/fill-template.ts';
import { writeTemplate } from '../documents/write-template.ts';
import { typeFromJob } from '../meeting-types/type-from-job.ts';
import { writeScript } from '../meeting-types/write-script.ts';
import { rewrite } from '../notes/rewrite.ts';
import { writeNote } from '../notes/write-note.ts';
import { findPromises } from '../reading/find-promises.ts';
import type { TeamTexts } from '../reading/passages.ts';
import { proposeValues } from '../values/propose-values.ts';
import { DOCUMENTS, EDITS, JOBS, NOTES, QUESTIONS, SAID, SCRIPTS, TEMPLATES, TYPED } from './inputs.ts';
import { readTalks, toMeeting } from './talks.ts';

// Compares what is written today with the texts beside this file. `npx vitest run service/writing/approved -u` renews them:
// read what has changed before you commit it.

/** No model is set. */
const RULES = { settings: {} };

/** Compares texts, each under its heading, with the approved ones. */
async function approve(file: string, texts: [heading: string, text: string][]) {
  const all = texts.map(([heading, text]) => `# ${heading}\n${text}\n`).join('\n');
  // Each refusal ends with what a model could do.
  await expect(all.replaceAll(MODEL_HELPS, '…')).toMatchFileSnapshot(`${file}.txt`);
}

const [INTERVIEW, INTAKE, REFERENCE] = USUAL_TYPES.map(({ noteTemplate }) =>
  noteTemplate!.categories.filter(({ manualOnly }) => !manualOnly),
);
const USUAL_NOTES = { candidate: INTERVIEW!, other: INTERVIEW!, client: INTAKE!, reference: REFERENCE! };

const talks = await Promise.all(
  readTalks().map(async ({ title, kind, meeting, notes = USUAL_NOTES[kind] }) => {
    const meetingNotes = notes.map((note) => makeNote(note.name, { detailLevel: 0.5, ...note }));
    const write = async (note: MeetingNote) => ({
      ...note,
      combinedNote: await writeNote(RULES, note, { ...meeting, meetingNotes }),
    });
    return { title, kind, meeting: { ...meeting, meetingNotes: await Promise.all(meetingNotes.map(write)) } };
  }),
);
const meetingOf = (talk: string) => talks.find(({ title }) => title === talk)!.meeting;

test('notes, with what people are reminded of', async () => {
  const texts = talks.map(async ({ title, meeting }): Promise<[string, string]> => {
    const notes = meeting.meetingNotes.map((note) => `## ${note.name}\n${readableText(note.combinedNote)}\n`);
    const promises = await findPromises(RULES, meeting);
    return [title, [...notes, '## Reminders', ...promises].join('\n')];
  });
  await approve('notes', await Promise.all(texts));
});

/** Values that are proposed for the linked record, one a line. */
async function tellValues(meeting: TeamTexts): Promise<string> {
  const fields = RECORD_FIELDS[meeting.contactType ?? 'candidate'];
  const { values } = await proposeValues(RULES, fields, meeting);
  const told = fields.flatMap((field) => {
    const value: FieldValue = values[field.id] ?? null;
    if (value === null || !fits(field, value)) return [];
    const { currency = '', timeframe = '' } = Object(value) as Partial<Salary>;
    const text = [formatValue(field, value, ''), field.type === 'salary' && currency, timeframe];
    return `${field.schema.description}: ${text.filter(Boolean).join(' ')}`;
  });
  return told.join('\n') || 'Nothing';
}

test('values for the linked record', async () => {
  const afterTalks = talks.map(
    async ({ title, meeting }): Promise<[string, string]> => [title, await tellValues(meeting)],
  );
  const typed = TYPED.map(async (text): Promise<[string, string]> => {
    const note = makeNote('Salary and Notice', {
      manualNote: `<p>${text}</p>`,
      combinedNote: `<p>${text}</p>`,
    });
    const meeting = toMeeting([], { kind: 'candidate', country: 'GB' });
    return [`Typed: ${text}`, await tellValues({ ...meeting, speechData: null, meetingNotes: [note] })];
  });
  const said = SAID.map(async (row): Promise<[string, string]> => {
    const [country, lines] = /^[A-Z]{2}$/.test(row[0]!) ? [row[0]!, row.slice(1)] : ['GB', row];
    const speech = lines.map((text, place) => ({ speaker: place % 2 ? 'Dan Moss' : 'Eva Hart', text }));
    const meeting = toMeeting(speech, { kind: 'candidate', country, team: ['Eva Hart'] });
    return [`Said: ${row.join(' / ')}`, await tellValues(meeting)];
  });
  await approve('values', await Promise.all([...afterTalks, ...typed, ...said]));
});

test('names of voices', async () => {
  const files = ['ordinary', 'somebody-else', 'about-candidates'];
  const texts = files.map((file): [string, string] => {
    const found = measureTalks(new URL(`../../speakers/unseen/${file}.txt`, import.meta.url));
    const lines = found.map(
      ({ title, names }) => `${names.map(([by, name = '?']) => `${by} ${name}`).join(', ')} ← ${title}`,
    );
    return [file, lines.join('\n')];
  });
  await approve('names', texts);
});

test('answers in the chat', async () => {
  const texts = Object.entries(QUESTIONS).flatMap(([talk, questions]) =>
    questions.map(async (question): Promise<[string, string]> => {
      const answer = await answerQuestion(RULES, meetingOf(talk), { question, history: [] });
      return [`${talk}: ${question}`, answer.replaceAll('\n\n', '\n')];
    }),
  );
  await approve('chat', await Promise.all(texts));
});

const TO_FILL = new Map(
  USUAL_TYPES.flatMap(({ documentTemplates = [] }) =>
    documentTemplates.map(({ name, value }) => [name, value]),
  ),
);

/** Document after a talk, by the name of a usual one or a prompt. */
async function writeDocument(talk: string, name: string): Promise<string> {
  const template = TO_FILL.get(name) ?? (await writeTemplate(RULES, name)) ?? '';
  const { startTime = '', hostName = '', ...meeting } = meetingOf(talk);
  return fillTemplate(RULES, template, { ...meeting, startTime, hostName });
}

test('documents', async () => {
  const texts = DOCUMENTS.flatMap(([talk, names]) =>
    names.map(
      async (name): Promise<[string, string]> => [
        `${talk}: ${name}`,
        readableText(await writeDocument(talk, name)),
      ],
    ),
  );
  await approve('documents', await Promise.all(texts));
});

/** Lines that an edit takes away and brings, or why it was refused. */
async function tellEdit(html: string, prompt: string): Promise<string> {
  try {
    const [changed = ''] = await rewrite(RULES, [html], prompt);
    const [before, after] = [html, changed].map((text) => readableText(text).split('\n'));
    const gone = before!.filter((line) => !after!.includes(line)).map((line) => `- ${line}`);
    const brought = after!.filter((line) => !before!.includes(line)).map((line) => `+ ${line}`);
    return [...gone, ...brought].join('\n');
  } catch (error) {
    return `Refused: ${(error as Error).message}`;
  }
}

test('edits of notes and documents', async () => {
  const texts = EDITS.map(async ([talk, name, prompts]) => {
    const note = meetingOf(talk).meetingNotes?.find((one) => one.name === name);
    const html = note?.combinedNote ?? (await writeDocument(talk, name));
    const edits = prompts.map(
      async (prompt): Promise<[string, string]> => [
        `${talk}, ${name}: ${prompt}`,
        await tellEdit(html, prompt),
      ],
    );
    return Promise.all(edits);
  });
  await approve('edits', (await Promise.all(texts)).flat());
});

test('notes by prompts', async () => {
  const texts = NOTES.flatMap(([talk, name, prompts]) =>
    prompts.map(async (prompt): Promise<[string, string]> => {
      const note = makeNote(name, { prompt, detailLevel: 0.5 });
      const { meetingNotes, ...meeting } = meetingOf(talk);
      const others = (meetingNotes ?? []).filter((one) => one.name !== name);
      const html = await writeNote(RULES, note, { ...meeting, meetingNotes: [note, ...others] });
      return [`${talk}, ${name}: ${prompt}`, readableText(html)];
    }),
  );
  await approve('notes-by-prompts', await Promise.all(texts));
});

test.each([
  ['scripts', SCRIPTS, writeScript],
  ['templates', TEMPLATES, writeTemplate],
])('%s', async (file, prompts, write) => {
  const texts = prompts.map(async (prompt): Promise<[string, string]> => {
    const html = await write(RULES, prompt);
    return [prompt, html === undefined ? 'Refused' : readableText(html)];
  });
  await approve(file, await Promise.all(texts));
});

test('types for job descriptions', async () => {
  const all = readFileSync(new URL('../meeting-types/jobs/jobs.txt', import.meta.url), 'utf8').split(
    /^=== ?/m,
  );
  const texts = JOBS.map(async (title): Promise<[string, string]> => {
    const [, ...lines] = all.find((one) => one.startsWith(`${title}\n`))!.split('\n');
    const text = lines.join('\n').replace(/<[tr]>/g, '');
    const found = await readDocument(new TextEncoder().encode(text));
    const type = 'lines' in found ? await typeFromJob(RULES, found.lines) : undefined;
    const notes = type?.noteTemplate?.categories.map(
      ({ name, prompt }) => `## ${name}\n${readableText(prompt)}`,
    );
    return [title, notes?.slice(0, 3).join('\n') ?? 'No type'];
  });
  await approve('jobs', await Promise.all(texts));
});
