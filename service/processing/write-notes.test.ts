import { expect, it, vi } from 'vitest';
import { makeNote } from '../../tests/make-note.ts';
import { REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { writeNotes } from './write-notes.ts';

const { service, store, add } = serviceInMemory();

it('writes all other notes when a model refuses one, and asks again for that one alone', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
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
  await expect(writeNotes(service, meeting)).rejects.toThrow('model_refused');
  const texts = () =>
    store.get(meetingContents, meeting.$id)?.meetingNotes?.map(({ combinedNote }) => combinedNote);
  expect(texts()).toEqual([null, ...Array(4).fill('<p>Written</p>')]);

  write.mockReset().mockReturnValue('Late');
  await writeNotes(service, meeting);
  expect(texts()).toEqual(['<p>Late</p>', ...Array(4).fill('<p>Written</p>')]);
  store.update(meetingContents, meeting.$id, { speechData: [said('Another transcript')] });
  await writeNotes(service, meeting);
  models.stop();
  expect(texts()).toEqual(Array(5).fill('<p>Late</p>'));
});
