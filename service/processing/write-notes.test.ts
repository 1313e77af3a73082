import { expect, it, vi } from 'vitest';
import type { MeetingNote } from '../../src/meetings/meeting-details.ts';
import { REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { writeNotes } from './write-notes.ts';

const { service, store, add } = serviceInMemory();

it('writes all other notes when a model refuses one', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const models = await startModels({
    hear: () => undefined,
    write: (task) => (task.includes('“A”') ? REFUSED() : 'Written'),
  });
  Object.assign(service.settings, models.settings);
  const note = (name: string): MeetingNote => ({
    $id: name,
    name,
    manualNote: null,
    combinedNote: null,
    prompt: '',
    detailLevel: 1,
    manualOnly: false,
    externalFieldIds: [],
  });
  const meeting = makeMeeting(store, add('Contributor'), {
    contents: {
      meetingNotes: ['A', 'B', 'C', 'D', 'E'].map(note),
      speechData: [{ speaker: '', text: 'Hello', start: 0, end: 900 }],
    },
  });
  await expect(writeNotes(service, meeting)).rejects.toThrow('model_refused');
  models.stop();
  const texts = store
    .get(meetingContents, meeting.$id)
    ?.meetingNotes?.map(({ combinedNote }) => combinedNote);
  expect(texts).toEqual([null, ...Array(4).fill('<p>Written</p>')]);
});
