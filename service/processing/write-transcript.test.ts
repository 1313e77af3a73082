import { expect, it } from 'vitest';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { writeTranscript } from './write-transcript.ts';

const { service, store, add } = serviceInMemory();

it('keeps what was heard when sound comes late and no server hears it', async () => {
  const heard = [{ speaker: '', text: 'Hello', start: 0, end: 900 }];
  const { $id } = makeMeeting(store, add('Contributor'), { contents: { speechData: heard } });
  const whole = { name: 'late', duration: 20, appended: 1, uploaded: 0, contentType: 'audio/webm' };
  store.insert(recordings, { $id, ...whole });
  await writeTranscript(service, $id);
  expect(store.get(meetingContents, $id)?.speechData).toEqual(heard);

  store.update(meetingContents, $id, { speechData: null });
  await writeTranscript(service, $id);
  expect(store.get(meetingContents, $id)?.speechData).toMatchObject([{ isNotice: true }]);
});
