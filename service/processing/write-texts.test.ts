/*
 * Runs the late writers over an in-memory store and checks which notes, documents, record entries
 * and mails a meeting ends up with. Each test stores a meeting whose lines are already heard, has
 * its texts become due, and then polls the store, since writing goes on in the background. A
 * scripted model server plays models that are missing, refuse or work. The tests share one store,
 * so each stops its writers at its end.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { CANDIDATE, RECRUITER } from '../../tests/heard-lines.ts';
import { makeNote } from '../../tests/make-note.ts';
import { type ModelAnswers, say, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { rememberOwnTexts } from '../meetings/own-texts.ts';
import { mails } from '../server/mail.ts';
import { noteCategory } from '../writing/meeting-types/type-parts.ts';
import { NOTHING_FOUND } from '../writing/reading/empty-notes.ts';
import { resumeProcessing } from './processing.ts';
import { startLateWriters } from './write-texts.ts';

const { service, store, ask, add } = serviceInMemory();

it('writes notes and documents of a type that is chosen after the meeting', async () => {
  const owner = add('Contributor');
  const template = { value: '<p>[Salary expectation]</p>', upload: false, email: false };
  const type = makeMeetingType(store, owner, {
    name: 'Interview',
    noteTemplate: { email: false, categories: [noteCategory('Most important', '<p>Salary</p>')] },
    documentTemplates: [{ name: 'Profile', ...template }],
  });
  const said = [RECRUITER, `${CANDIDATE} I would want ninety thousand.`];
  const meeting = makeMeeting(store, owner, {
    meeting: { status: 'completed' },
    contents: { speechData: said.map((text, place) => ({ speaker: '', text, start: place * 9000, end: 0 })) },
  });
  const path = endpoints.v1.teams.meetings.functions.changeMeetingType(meeting.teamId, meeting.$id);
  const stop = startLateWriters(service);
  expect(await ask(owner, 'POST', path, { meetingTypeId: type.$id })).toMatchObject({ status: 204 });
  const contents = () => store.get(meetingContents, meeting.$id)!;
  await vi.waitFor(() => expect(contents().documents).toHaveLength(1));
  expect(contents().meetingNotes?.[0]?.combinedNote).toContain('ninety thousand');
  expect(contents().documents[0]?.text).toBe('<p>90,000</p>');

  // The next type asks for something else under the same title.
  const { $id: meetingTypeId } = makeMeetingType(store, owner, {
    name: 'Check',
    noteTemplate: { email: false, categories: [noteCategory('Most important', '<p>Notice period</p>')] },
  });
  // The title doesn't tell the two notes apart, but the prompt does. `isDue` finds that a
  // remembered prompt differs from the new one, and so has the note written anew even when
  // `isOnlyNew` is set.
  await ask(owner, 'POST', path, { meetingTypeId });
  await vi.waitFor(
    () => expect(contents().meetingNotes?.[0]?.combinedNote).toContain('three months'),
    10_000,
  );
  stop();
});

it('has notes name the person whom their meeting is linked to afterwards', async () => {
  const owner = add('Contributor');
  const { teamId } = owner;
  const [emails, phoneNumbers] = [['ada@example.com'], []];
  const record = { system: 'bullhorn', type: 'candidate', number: '7', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...record, teamId, emails, phoneNumbers });
  const said = [RECRUITER, `${CANDIDATE} I would want ninety thousand.`];
  const speechData = said.map((text, place) => {
    return { speaker: ['Contributor', 'Speaker 2'][place]!, text, start: place * 9000, end: place * 9000 };
  });
  const contents = { speechData, meetingNotes: [makeNote('Pay')] };
  const { $id } = makeMeeting(store, owner, { meeting: { status: 'completed' }, contents });
  // `writeTranscript` compares this very JSON to tell its own transcript from one that members
  // have changed. Without the entry, these lines would count as theirs.
  rememberOwnTexts(store, $id, [['transcript', JSON.stringify(speechData)]]);
  writeLater(store, $id, 'summarize');
  const stop = startLateWriters(service);
  const read = () => store.get(meetingContents, $id)?.meetingNotes?.[0]?.combinedNote;
  await vi.waitFor(() => expect(read()).toContain('ninety thousand'));
  expect(read()).not.toContain('Ada');
  const path = endpoints.v1.teams.meetings.functions.linkContact(teamId, $id);
  await ask(owner, 'POST', path, { contactId: 'candidate-7', noteLinks: [] });
  // The speaker's name is part of the speech data that a note is written from. Once “Speaker 2”
  // gives way to the contact's name, the quoted line starts with that name and a colon.
  await vi.waitFor(() => expect(read()).toContain('Ada Byron:'), 90_000);
  stop();
});

/** Has texts tried again at once. Those that are just being written would be due anew after a change. */
function endPause(meetingId: string): void {
  // With nothing due, `notBefore` falls back to 0 and nothing is updated. A row whose pause is
  // over is left alone, too: `finishDue` keeps a text due when `$updatedAt` has moved since its
  // writing began.
  const { notBefore = 0 } = store.get(dueTexts, meetingId) ?? {};
  if (notBefore > Date.now()) store.update(dueTexts, meetingId, { notBefore: 0 });
}

it('goes on without a model that isn’t there, and has its texts follow once it is', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const isMissing = () => Response.json({ error: { message: 'model "x" not found' } }, { status: 404 });
  const answers: ModelAnswers = { hear: () => undefined, write: isMissing };
  const models = await startModels(answers);
  const { languageModel } = models.settings;
  const withModel = { ...service, settings: { ...service.settings, languageModel } };
  const owner = add('Contributor');
  const { teamId } = owner;
  const record = { system: 'bullhorn', type: 'candidate', number: '8', name: 'Ada Byron' } as const;
  store.insert(trackingRecords, { ...record, teamId, emails: [], phoneNumbers: [] });
  const documentTemplates = [
    { name: 'Profile', value: '<p>[Salary expectation]</p>', upload: false, email: true },
  ];
  const type = makeMeetingType(store, owner, { name: 'Interview', documentTemplates });
  const said = [RECRUITER, `${CANDIDATE} I would want ninety thousand.`];
  const { $id } = makeMeeting(store, owner, {
    meeting: {
      description: 'Talk',
      status: 'summarize',
      meetingTypeId: type.$id,
      externalContactId: contactIdOf({ ...record }),
    },
    contents: {
      meetingNotes: [makeNote('Pay')],
      speechData: said.map((text, place) => {
        return { speaker: ['Contributor', 'Ada Byron'][place]!, text, start: place * 9000, end: 0 };
      }),
    },
  });
  const note = () => store.get(meetingContents, $id)?.meetingNotes?.[0]?.combinedNote;
  const inRecord = () => store.find(pushedNotes, { meetingId: $id }).map(({ notes }) => notes[0]?.text);
  const told = () => store.find(mails, { to: owner.email }).map(({ subject }) => subject);

  resumeProcessing(withModel);
  await vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe('completed'));
  // People have something to read at once. Others wait for the model's words, and are told why.
  expect(note()).toContain('ninety thousand');
  // Once `summarize` has failed, it stays due, so `doc-gen` gets just `writePreliminary`, which
  // writes nothing for that state. Neither `settleRecords` nor `writeFirstDocuments` runs, hence
  // no record entry and no mail.
  expect([inRecord(), told()]).toEqual([[], []]);
  const path = endpoints.v1.teams.meetings.meetingDetails(teamId, $id);
  expect((await ask(owner, 'GET', path)).data.adviceOnTexts).toContain('NOTERRA_MODEL_NAME');

  const stop = startLateWriters(withModel);
  // Each failed try may plan another pause, so the pause is ended at each poll until `giveUp` has
  // rules write the document, whose mail then goes out.
  await vi.waitFor(() => {
    endPause($id);
    expect(told()).toContain('Profile: Talk');
  });
  expect(inRecord()).toEqual([note()]);
  const before = told();

  answers.write = (_task, _material, names) => (names ? {} : '<p>Wants 90k.</p>');
  // A text that was given up keeps its row in `dueTexts`, so ending the pause is enough for the
  // model to be asked again.
  store.update(dueTexts, $id, { notBefore: 0 });
  await vi.waitFor(() => expect(inRecord()).toEqual(['<p>Wants 90k.</p>']));
  // The row goes when `doc-gen` is done as well. Waiting for that gives a second mail the chance
  // to show up before the mails are compared.
  await vi.waitFor(() => expect(store.get(dueTexts, $id)).toBeUndefined());
  expect(told()).toEqual(before);
  stop();
  models.stop();
});

it('has a model go on after notes that it can’t write: only these are left to rules, and members are told', async () => {
  const endless = () =>
    Response.json({
      choices: [{ message: { content: 'She wants. '.repeat(50) }, finish_reason: 'length' }],
      usage: { prompt_tokens: 300, completion_tokens: 6000 },
    });
  // Three notes fail in different ways: one is cut off at its length limit, one is refused, one
  // comes back empty. Requests for named values get “ninety grand”, which differs from the spoken
  // “ninety thousand” and so marks the document as the model's. What is left gets a dash, a valid
  // answer that becomes `NOTHING_FOUND`.
  const write = vi.fn((task: string, _material: string, names?: string[]): unknown => {
    if (task.includes('“Pay”')) return endless();
    if (task.includes('“Notice”'))
      return { outcome: 'refused', text: null, remarks: 'I can’t help with that.' };
    if (task.includes('“Views”')) return say('');
    return names ? { [names[0]!]: 'ninety grand' } : '-';
  });
  const models = await startModels({ hear: () => undefined, write });
  const withModel = { ...service, settings: { ...service.settings, ...models.settings } };
  const owner = add('Contributor');
  const template = { name: 'Profile', value: '<p>[Salary]</p>', upload: false, email: true };
  const type = makeMeetingType(store, owner, { name: 'Interview', documentTemplates: [template] });
  const said = [RECRUITER, `${CANDIDATE} I would want ninety thousand.`];
  const { $id, teamId } = makeMeeting(store, owner, {
    meeting: { status: 'completed', meetingTypeId: type.$id },
    contents: {
      meetingNotes: ['Pay', 'Notice', 'Views', 'Hobbies'].map((name) => makeNote(name)),
      speechData: said.map((text, place) => ({ speaker: '', text, start: place * 9000, end: 0 })),
    },
  });
  writeLater(store, $id, 'summarize');
  const contents = () => store.get(meetingContents, $id)!;
  const notes = () => contents().meetingNotes?.map(({ combinedNote }) => combinedNote);

  const stop = startLateWriters(withModel);
  // The pause is ended just while the row isn't given up. Ending it afterwards could have the
  // refused notes asked for again before the check sees the flag.
  await vi.waitFor(() => {
    if (store.get(dueTexts, $id)?.isGivenUp === false) endPause($id);
    // After refused notes, `finishDue` moves on to `doc-gen` and carries them along as `refused`.
    // It sets `isGivenUp` once no state follows, so the document is there by then, too.
    expect(store.get(dueTexts, $id)?.isGivenUp).toBe(true);
  }, 90_000);
  stop();
  const byRules = expect.stringContaining('<p>From the transcript');
  expect(notes()).toEqual([byRules, byRules, byRules, NOTHING_FOUND]);
  expect(contents().documents[0]?.text).toBe('<p>ninety grand</p>');
  const path = endpoints.v1.teams.meetings.meetingDetails(teamId, $id);
  expect((await ask(owner, 'GET', path)).data).toMatchObject({
    areNotesRefused: true,
    areTextsRefused: true,
  });

  // The next start may bring another model.
  write.mockImplementation((_task, _material, names) => (names ? {} : 'Wants 90k'));
  // `giveUp` puts a refused text off until `NEVER`, and no pause is ended here. The first look of
  // the new writers calls `retryFailed`, which brings the text back.
  const stopAgain = startLateWriters(withModel);
  await vi.waitFor(() => expect(store.get(dueTexts, $id)).toBeUndefined(), 90_000);
  stopAgain();
  models.stop();
  // The fourth note stays although the model would now answer “Wants 90k”: its source is the one
  // that a model already wrote from, so `isDue` turns it down. The other three came from rules,
  // for which no source is remembered.
  expect(notes()).toEqual([...Array(3).fill('<p>Wants 90k</p>'), NOTHING_FOUND]);
});
