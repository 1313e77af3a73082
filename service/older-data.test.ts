import { expect, it } from 'vitest';
import { endpoints } from '../src/core/api/endpoints.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import { makeNote } from '../tests/make-note.ts';
import { serviceInMemory } from '../tests/service-in-memory.ts';
import { connections } from './integrations/team-integrations.ts';
import { trackingRecords } from './integrations/tracking-system.ts';
import { makeMeetingType, meetingTypes } from './meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from './meetings/meetings.ts';
import { pushedNotes, sendDueNotes } from './meetings/notes-push.ts';
import { renewOlderData } from './older-data.ts';
import { discardedRecordings, recordings } from './recordings/recordings.ts';
import { ownText } from './writing/kept-parts.ts';

it('shows the meetings of an earlier version, with the people of their talks', async () => {
  const { store, ask, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'completed', emails: ['ada@example.com'] },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: '<p>Earns 155k.</p>' })],
      documents: [
        { name: 'Profile', type: 'predefined', template: '', text: '<p>Earns 155k.</p>', updatedAt: '' },
      ],
    },
  });
  // As they were stored before there were persons.
  store.update(meetings, $id, { personIds: undefined } as unknown as Partial<Meeting>);
  store.insert(connections, { teamId, meetingId: $id, details: {} } as unknown as {
    teamId: string;
    key: string;
  });
  store.insert(recordings, { $id, name: 'x', contentType: 'audio/webm', duration: 5, talkStart: 0 } as never);
  renewOlderData(store);
  expect(store.get(recordings, $id)).toMatchObject({ isSample: true });
  expect(store.get(meetings, $id)?.hasSampleTalk).toBe(true);
  // Nothing that was made of the sample may reach a person's record.
  expect(store.get(meetingContents, $id)?.meetingNotes?.map(ownText)).toEqual(['']);
  // Documents can be shared, so they say what they are.
  expect(store.get(meetingContents, $id)?.documents[0]?.text).toContain('From a sample talk');

  const list = await ask(owner, 'GET', endpoints.v1.teams.meetings.getMeetings(teamId));
  expect(list.data.meetings).toEqual([expect.objectContaining({ $id, personIds: [expect.any(String)] })]);
  expect(store.find(connections)).toEqual([]);

  // Tracking systems that were connected without records get theirs, once.
  store.insert(connections, { teamId, key: 'crelate' });
  renewOlderData(store);
  const { length } = store.find(trackingRecords, { teamId });
  renewOlderData(store);
  expect([length > 0, store.find(trackingRecords, { teamId }).length]).toEqual([true, length]);
});

it('takes the default from types that only some members can use', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const own = makeMeetingType(store, owner, { name: 'Own', scope: 'account', default: true });
  const shared = makeMeetingType(store, add('Owner'), { name: 'Shared', default: true });
  renewOlderData(store);
  expect([own, shared].map(({ $id }) => store.get(meetingTypes, $id)?.default)).toEqual([false, true]);
});

it('compares notes with what an earlier version has pushed, and sends none of them again', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const person = { number: '7', type: 'candidate', name: 'Ada', emails: [], phoneNumbers: [] } as const;
  const { $id: recordId } = store.insert(trackingRecords, { teamId, ...person } as never);
  const contactId = 'bullhorn-candidate-7';
  const { $id: meetingId } = makeMeeting(store, owner, {
    meeting: { status: 'completed', externalContactId: contactId, duration: 60 },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: '<p>155k</p>' })],
      noteLinks: [{ id: 'noteAction', label: 'Note Action', displayValue: 'Interview' }],
    },
  });
  for (const text of ['<p>150k</p>', '<p>155k</p>']) {
    const notes = [{ name: 'Pay', text }];
    store.insert(pushedNotes, { teamId, meetingId, contactId, notes } as never);
  }
  store.save(discardedRecordings, meetingId, {} as never);
  renewOlderData(store);
  expect(store.get(trackingRecords, recordId)?.system).toBe('bullhorn');
  expect(store.get(discardedRecordings, meetingId)?.seconds).toBe(60);
  sendDueNotes(store, meetingId);
  expect(store.find(pushedNotes, { meetingId })).toHaveLength(2);

  store.update(meetingContents, meetingId, {
    meetingNotes: [makeNote('Pay', { combinedNote: '<p>160k</p>' })],
  });
  sendDueNotes(store, meetingId);
  const texts = store.find(pushedNotes, { meetingId }).map(({ notes }) => notes[0]?.text);
  expect(texts).toEqual(['<p>150k</p>', '<p>160k</p>']);
});
