/*
 * Checks which notes `writeNotes` touches when it runs again over the same meeting. The first test
 * has a model that refuses one of five notes; the second works without a model and lets a member
 * type between the runs. What is rewritten depends on the transcript, on the texts already there
 * and on whether the meeting is still listed in `dueTexts`.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { makeNote } from '../../tests/make-note.ts';
import { REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { writeNotes } from './write-notes.ts';

const { service, store, ask, add } = serviceInMemory();

it('writes all other notes when a model refuses one, and asks again for that one alone', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The task names its note in curly quotes, so the refusal hits note A alone.
  const write = vi.fn((task: string): unknown => (task.includes('“A”') ? REFUSED() : 'Written'));
  const models = await startModels({ hear: () => undefined, write });
  Object.assign(service.settings, models.settings);
  const said = (text: string) => ({ speaker: '', text, start: 0, end: 900 });
  const meeting = makeMeeting(store, add('Contributor'), {
    contents: {
      meetingNotes: ['A', 'B', 'C', 'D', 'E'].map((name) => makeNote(name)),
      speechData: [said('Hello')],
    },
  });
  // The refusal is thrown only after the other notes are stored; otherwise all five would be null
  // below.
  await expect(writeNotes(service, meeting)).rejects.toThrow('model_refused');
  const texts = () =>
    store.get(meetingContents, meeting.$id)?.meetingNotes?.map(({ combinedNote }) => combinedNote);
  expect(texts()).toEqual([null, ...Array(4).fill('<p>Written</p>')]);

  // From now on the model would answer `Late` to any task. The four notes that still read
  // `Written` show that it wasn't asked for them again.
  write.mockReset().mockReturnValue('Late');
  await writeNotes(service, meeting);
  expect(texts()).toEqual(['<p>Late</p>', ...Array(4).fill('<p>Written</p>')]);
  // Texts belong to the transcript they were written from. With another one, all five are written
  // anew.
  store.update(meetingContents, meeting.$id, { speechData: [said('Another transcript')] });
  await writeNotes(service, meeting);
  models.stop();
  expect(texts()).toEqual(Array(5).fill('<p>Late</p>'));
});

it('adds its part to what members have typed while it was still to be written', async () => {
  // The test above left its model in the shared settings. Without one, notes are put together from
  // the words of the transcript.
  service.settings.languageModel = undefined;
  const anna = add('Contributor');
  const { teamId } = anna;
  const said = (text: string) => [{ speaker: 'Ada', text, start: 0, end: 900 }];
  const meeting = makeMeeting(store, anna, {
    meeting: { status: 'completed' },
    contents: {
      meetingNotes: ['Salary', 'Notice period', 'Motivation'].map((name) => makeNote(name, { $id: name })),
      speechData: [],
    },
  });
  const type = (noteId: string, combinedNote: string, basis: string[]) =>
    ask(anna, 'POST', endpoints.v1.teams.meetings.notes.updateNote(teamId, meeting.$id, noteId), {
      combinedNote,
      basis,
    });
  const text = (index: number) =>
    store.get(meetingContents, meeting.$id)?.meetingNotes?.[index]?.combinedNote;

  // With the meeting marked as due and no lines to read, this run leaves notes that say there is
  // nothing.
  writeLater(store, meeting.$id, 'transcrpt');
  await writeNotes(service, meeting);
  // One note is written from scratch, the other has said until now that there is nothing.
  const nothing = text(1)!;
  await type('Salary', '<p>Asks for a bonus.</p>', ['']);
  await type('Notice period', `${nothing}<p>Ask again.</p>`, [nothing]);
  store.update(meetingContents, meeting.$id, {
    speechData: said('I earn 95,000 dollars now. My notice period is six weeks.'),
  });
  // The transcript is there now, so just the later stage is due. As long as the entry exists,
  // typed text is added to.
  store.update(dueTexts, meeting.$id, { from: 'summarize' });
  await writeNotes(service, meeting);
  expect(text(0)).toMatch(/^<p>Asks for a bonus.*95,000/);
  // The sentence that said there was nothing is gone, since the member's own words now open the
  // note.
  expect(text(1)).toMatch(/^<p>Ask again.*six weeks/);

  // What is typed afterwards stays as it is.
  store.remove(dueTexts, meeting.$id);
  // Nothing is due any more, so the next run must not add to this text.
  await type('Motivation', '<p>Mine</p>', [text(2)!]);
  await writeNotes(service, meeting);
  expect(text(2)).toBe('<p>Mine</p>');
});
