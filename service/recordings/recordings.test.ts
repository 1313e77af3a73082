import { expect, it, vi } from 'vitest';
import { MADE_UP } from '../../src/meetings/made-up-names.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { addressOfRecording, recordings } from './recordings.ts';

const { service, store, add } = serviceInMemory();

it('names the file of a recording as people read its meeting', () => {
  const address = vi.spyOn(service.files, 'address');
  const meeting = makeMeeting(store, add('Owner'), { meeting: { description: `${MADE_UP}Talk.mp4 of May` } });
  store.insert(recordings, { $id: meeting.$id, name: 'a', contentType: 'audio/webm', duration: 5 });
  addressOfRecording(service, meeting);
  expect(address.mock.lastCall?.[2]).toMatchObject({ download: 'Talk of May.webm' });
});
