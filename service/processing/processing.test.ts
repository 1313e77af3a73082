import { expect, test, vi } from 'vitest';
import { makeNote } from '../../tests/make-note.ts';
import { integrationFlags } from '../integrations/integration-flags.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings, type NewMeeting } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { persons } from '../people/persons.ts';
import { finishRecording } from '../recordings/finish-recording.ts';
import { recordings } from '../recordings/recordings.ts';
import type { Files } from '../server/files.ts';
import { readSettings } from '../server/settings.ts';
import { Store } from '../server/store.ts';
import { addMember, makeTeam } from '../teams/make-team.ts';
import { renewRecording, resumeProcessing, startProcessing } from './processing.ts';

vi.mock('../recordings/finish-recording.ts');

function setUp(meeting: NewMeeting['meeting'] = {}) {
  const store = new Store(':memory:');
  const teamId = makeTeam(store, 'Team');
  const owner = addMember(store, teamId, { name: 'Anna', email: 'anna@team.example', role: 'Owner' });
  const candidate = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada' } as const;
  store.insert(trackingRecords, { ...candidate, emails: [], phoneNumbers: [] });
  const manualNote = '<p>Four weeks. Holiday in March.</p>';
  const note = makeNote('Notice', { $id: 'notice', manualNote, detailLevel: 0.5 });
  const documentTemplates = [{ name: 'Mail', value: '<p>[Notice]</p>', upload: false, email: false }];
  const type = makeMeetingType(store, owner, { name: 'Interview', documentTemplates });
  const { $id } = makeMeeting(store, owner, {
    meeting: {
      status: 'started',
      externalContactId: contactIdOf(candidate),
      meetingTypeId: type.$id,
      ...meeting,
    },
    contents: { meetingNotes: [note, { ...note, $id: 'own', manualOnly: true }] },
  });
  const settled = (status: string) => vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe(status));
  const settings = { ...readSettings({}), speechModel: undefined };
  return { store, teamId, $id, settled, service: { store, files: {} as Files, settings } };
}

test.concurrent('a finished meeting becomes complete, and its notes leave once', async () => {
  vi.mocked(finishRecording).mockResolvedValue({ name: 'a.webm', contentType: 'audio/webm', duration: 12.4 });
  const { store, $id, settled, service } = setUp();
  startProcessing(service, $id);
  startProcessing(service, $id);
  await settled('completed');

  const [person] = store.find(persons, { firstName: 'Ada' });
  expect(store.get(meetings, $id)).toMatchObject({
    duration: 12,
    statusNotesPush: 'completed',
    personIds: [person?.$id],
  });
  expect(store.get(recordings, $id)?.name).toBe('a.webm');
  const contents = store.get(meetingContents, $id);
  expect(contents?.speechData?.[0]).toMatchObject({ start: 0, end: 12_400 });
  expect(contents?.meetingNotes?.map((note) => note.combinedNote)).toEqual([
    '<ul><li><p>Four weeks.</p></li><li><p>Holiday in March.</p></li></ul>',
    '<p>Four weeks. Holiday in March.</p>',
  ]);
  // A typed notice period is a fact, while the rest of the team's notes is none of the reader's business.
  expect(contents?.documents).toMatchObject([{ name: 'Mail', text: '<p>Four weeks</p>' }]);
  expect(store.find(pushedNotes, { meetingId: $id })).toHaveLength(1);
});

test.concurrent('one that was interrupted goes on; what is pushed by hand or private stays here', async () => {
  const { store, teamId, $id, settled, service } = setUp({ status: 'summarize' });
  store.insert(integrationFlags, { teamId, integration: 'bullhorn', values: { notesPushMode: 'manual' } });
  const hidden = setUp({ status: 'summarize', private: true });
  resumeProcessing(service);
  resumeProcessing(hidden.service);
  await Promise.all([settled('completed'), hidden.settled('completed')]);
  expect(store.get(meetingContents, $id)?.meetingNotes?.[0]?.combinedNote).toContain('Four weeks');
  expect([...store.find(pushedNotes), ...hidden.store.find(pushedNotes)]).toEqual([]);
});

test('sound that comes after the end joins the recording, and what people wrote stays', async () => {
  vi.mocked(finishRecording).mockResolvedValue({
    name: 'a',
    contentType: 'audio/webm',
    duration: 20,
    appended: 9,
    uploaded: 9,
  });
  const { store, $id, service } = setUp({ status: 'completed', duration: 10 });
  const written = [{ speaker: 'Anna', text: 'Hello', start: 0, end: 900 }];
  store.update(meetingContents, $id, { speechData: written });
  store.insert(recordings, { $id, name: 'a', contentType: 'audio/webm', duration: 10, appended: 5 });
  Object.assign(service.files, { size: async () => 9, exists: async () => true, namesIn: async () => [] });

  vi.mocked(finishRecording).mockClear();
  await Promise.all([renewRecording(service, $id), renewRecording(service, $id)]);
  expect(finishRecording).toHaveBeenCalledOnce();
  expect(store.get(meetings, $id)).toMatchObject({ status: 'completed', duration: 20 });
  expect(store.get(meetingContents, $id)?.speechData).toEqual(written);
});

test('a meeting of a call that nobody answered is completed once its own sound arrives', async () => {
  vi.mocked(finishRecording).mockResolvedValue({ name: 'a', contentType: 'audio/webm', duration: 20 });
  const { store, $id, service, settled } = setUp({ status: 'cancelled' });
  Object.assign(service.files, { size: async () => 9, exists: async () => true, namesIn: async () => [] });
  await renewRecording(service, $id);
  await settled('completed');
  expect(store.get(meetingContents, $id)?.speechData).toHaveLength(1);
});

test('a recording that cannot be read makes the meeting fail, and keeps what was typed', async () => {
  vi.mocked(finishRecording).mockRejectedValue(new Error('no sound in it'));
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { store, $id, settled, service } = setUp();
  startProcessing(service, $id);
  await settled('failed');
  expect(logged).toHaveBeenCalledOnce();
  expect(store.get(meetingContents, $id)?.meetingNotes?.[0]?.manualNote).toContain('Four weeks');
});
