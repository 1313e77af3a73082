/*
 * Takes meetings from the request that ends them to the recordings, texts and pushed notes that
 * come of it, against one in-memory service that the tests share. A test adds a member and a
 * meeting of its own, and most put sound straight into `stored`, as if a page had sent it. Ending
 * a meeting answers before the work is done, so the tests wait for the status `completed` before
 * they read results from `store`. The last test also starts models of its own, which fail at first
 * and answer later.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { EMPTY_CATEGORY } from '../../src/meeting-types/note-category.ts';
import { makeNote } from '../../tests/make-note.ts';
import { type ModelAnswers, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { recordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { addSampleCallerIds } from '../telephony/sample.ts';
import { LATE_TRANSCRIPT } from '../transcripts/notices.ts';
import { startLateWriters } from './write-texts.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const {
  finishMeeting,
  meetingDetails,
  functions,
  sources,
  recordings: recordingPaths,
} = endpoints.v1.teams.meetings;

/** The states take their time, and a busy machine more of it. */
const isCompleted = (meetingId: string) =>
  vi.waitFor(() => expect(store.get(meetings, meetingId)?.status).toBe('completed'));

it('ends a meeting once, and takes only sound that was recorded before', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  // With true as the last argument, an address is given while the meeting is live and refused
  // after its end. With false, sound of the kind `local` is still let in afterwards, since a page
  // may have the rest of it to send.
  const address = sources.getUploadSourceUrl(teamId, $id, 'local', true);
  expect((await ask(anna, 'GET', address)).data).toContain(`recordings/${$id}/local`);
  // The second request is that of someone whose first answer was lost.
  for (const _ of [1, 2]) expect((await ask(anna, 'POST', finishMeeting(teamId, $id))).status).toBe(204);
  // The second request met a meeting that was no longer live, so `endMeeting` went on to
  // `renewRecording` and didn't start the processing twice. Both ways answer 204.
  expect(store.get(meetings, $id)?.status).toBe('pending');
  expect(await ask(anna, 'GET', address)).toMatchObject({ status: 409, code: 'meeting_not_live' });
  const lateSound = sources.getUploadSourceUrl(teamId, $id, 'local', false);
  expect((await ask(anna, 'GET', lateSound)).data).toContain(`recordings/${$id}/local`);
  // A file brought along is not the rest of what a page recorded during the meeting, so the same
  // late request is refused for `upload`.
  const lateFile = sources.getUploadSourceUrl(teamId, $id, 'upload', false);
  expect((await ask(anna, 'GET', lateFile)).status).toBe(409);
});

it('does not end a meeting with a file that is no recording', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const finish = () => ask(anna, 'POST', finishMeeting(teamId, $id));
  // The two files reach `checkUpload` by different conditions: the text has 12 bytes, which
  // differs from the `uploaded` size of a recording that doesn't exist yet, while the empty one
  // has size 0.
  for (const file of ['no recording', '']) {
    stored.set(`recordings/${$id}/upload`, Buffer.from(file));
    expect(await finish()).toMatchObject({ status: 422, code: 'recording_unreadable' });
    expect(store.get(meetings, $id)?.status).toBe('created');
  }
  // A refusal leaves the meeting open, and the refused file doesn't stand in the way: the same
  // request, with no new file stored, now ends the meeting.
  expect((await finish()).status).toBe(204);
});

it('gives a call that was held before its time a sound, a transcript and its true start', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  addSampleCallerIds(store, anna);
  const [number] = (await ask(anna, 'GET', endpoints.v1.teams.dialer.getCallerId(teamId))).data.phoneNumbers;
  // The planned start lies far ahead, so the call ends long before it. Unless processing moves the
  // start back, `startTime <= endTime` fails below. Both are compared as text, which works for ISO
  // times written in the same form.
  const planned = makeMeeting(store, anna, { meeting: { startTime: '2999-01-01T09:00:00.000Z' } });
  const connect = sources.connectConferenceCall(teamId, planned.$id);
  expect((await ask(anna, 'POST', connect, { phoneNumberId: number.$id })).status).toBe(204);
  const own = (await ask(anna, 'POST', functions.createConferenceCall(teamId, number.$id))).data;
  expect(own).toMatchObject({ status: 'created', activeSource: { type: 'conference' } });
  expect(store.get(meetingContents, own.$id)?.meetingNotes).toHaveLength(1);

  for (const { $id } of [planned, own]) await ask(anna, 'POST', finishMeeting(teamId, $id));
  for (const { $id } of [planned, own]) {
    await isCompleted($id);
    const { startTime, endTime, duration } = store.get(meetings, $id)!;
    expect(startTime <= endTime).toBe(true);
    // Not as long as the sample talk that it gets.
    expect(duration).toBeLessThan(60);
    // No sound was stored for either call. The words come from the sample talk, which gives the
    // meeting a transcript but must not lengthen it.
    expect(store.get(meetingContents, $id)?.speechData?.[0]?.text).toContain('Hi Daniel');
    expect((await ask(anna, 'GET', recordingPaths.getRecordingUrl(teamId, $id))).status).toBe(200);
  }
});

it('makes a recording again whose file is lost, and says when there is nothing left of it', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  stored.set(`recordings/${$id}/local`, readTalk(BROUGHT_TALK));
  await ask(anna, 'POST', finishMeeting(teamId, $id));
  await isCompleted($id);
  const play = () => ask(anna, 'GET', recordingPaths.getRecordingUrl(teamId, $id));
  const { name } = store.get(recordings, $id)!;
  // Just the finished file goes. The sound it was made from is still in storage, so
  // `playRecording` can have it made again before it answers.
  stored.delete(name);
  expect((await play()).data).toContain(name);
  expect(stored.has(name)).toBe(true);
  // Now the sources are gone as well. `renewRecording` has nothing to work from, the file is still
  // missing at the second look, and the answer is `recording_lost`.
  for (const file of [...stored.keys()]) stored.delete(file);
  expect(await play()).toMatchObject({ status: 404, code: 'recording_lost' });
});

it('adds to a recording what a page has sent that was closed before it could say so', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const talk = readTalk(BROUGHT_TALK);
  // A quarter of the bytes plays the part that had arrived when the meeting ended. The whole talk
  // should last about four times as long, so asking for more than three times leaves some room.
  stored.set(`recordings/${$id}/local`, talk.subarray(0, talk.length / 4));
  await ask(anna, 'POST', finishMeeting(teamId, $id));
  await isCompleted($id);
  // Read before the whole talk is stored, as the record is replaced once the late sound has joined
  // it.
  const { duration } = store.get(recordings, $id)!;
  stored.set(`recordings/${$id}/local`, talk);
  // This answer still belongs to the short recording. It sets off the renewal without waiting for
  // it, which is why the longer duration is polled for.
  await ask(anna, 'GET', recordingPaths.getRecordingUrl(teamId, $id));
  await vi.waitFor(() => expect(store.get(recordings, $id)?.duration).toBeGreaterThan(3 * duration));
});

it('writes with models what was said, also when they were away at first, and leaves what people changed', async () => {
  const anna = add('Contributor');
  const isAway = () => new Response('{}', { status: 404 });
  // The models look up their answers in this object at each request, so replacing `hear` and
  // `write` further down brings them back without a restart.
  const answers: ModelAnswers = { hear: isAway, write: isAway };
  const models = await startModels(answers);
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // The settings belong to the shared service and hold from here on. The tests above run without
  // these models.
  Object.assign(service.settings, models.settings);
  const { $id, teamId } = makeMeeting(store, anna, {
    contents: {
      meetingNotes: ['Pay', 'Start'].map((name) => makeNote(name, { manualNote: '<p>Typed</p>' })),
    },
  });
  const contents = () => store.get(meetingContents, $id)!;
  const texts = () => contents().meetingNotes?.map(({ combinedNote }) => combinedNote);
  stored.set(`recordings/${$id}/local`, readTalk(BROUGHT_TALK));
  await ask(anna, 'POST', finishMeeting(teamId, $id));
  await isCompleted($id);
  // Failing models don't hold up the end of a meeting: it completes with a notice for a transcript
  // and with the typed notes as they are, and `areTextsDue` tells pages that more will come.
  expect(contents().speechData).toMatchObject([{ text: LATE_TRANSCRIPT }]);
  expect(texts()).toEqual(['<p>Typed</p>', '<p>Typed</p>']);
  const details = async () => (await ask(anna, 'GET', meetingDetails(teamId, $id))).data;
  expect(await details()).toMatchObject({ areTextsDue: true });

  // One of the two notes is changed while its text is still due, so that the late writing meets
  // both an untouched note and an edited one.
  const edit = endpoints.v1.teams.meetings.notes.updateNote(teamId, $id, 'Start');
  await ask(anna, 'POST', edit, { combinedNote: '<p>Changed</p>' });
  // The speech model says itself how sure it is.
  const guess = { start: 3, end: 4, text: 'I want 900k.', avg_logprob: -1.4 };
  answers.hear = () => ({
    segments: [{ start: 1, end: 2.5, text: ' I earn 150k.', avg_logprob: -0.2 }, guess],
  });
  // The answer depends on what the model is given: it must find the clear line and must not find
  // the unclear one. If the 900k reached it, the notes would read `Nothing`.
  answers.write = (_, material) =>
    material.includes('I earn 150k.') && !material.includes('900k') ? 'Typed: 150k' : 'Nothing';
  const stopWriting = startLateWriters(service);
  await vi.waitFor(async () => expect(await details()).toMatchObject({ areTextsDue: false }));
  // Seconds become milliseconds, as 2.5 becomes 2500, and the leading space is trimmed. The line
  // with -1.4 is marked unclear, the one with -0.2 is not.
  expect(contents().speechData).toEqual([
    { speaker: 'Speaker 1', text: 'I earn 150k.', start: 1000, end: 2500 },
    { speaker: 'Speaker 1', text: 'I want 900k.', start: 3000, end: 4000, isUnclear: true },
  ]);
  // In the untouched note the written text takes the place of the old one. In the edited note it
  // is put before the member's words, which stay.
  expect(texts()).toEqual(['<p>Typed: 150k</p>', '<p>Typed: 150k</p><p>Changed</p>']);

  // The linked record gets what is written for a type that is chosen later, too.
  const ada = { teamId, number: '7', system: 'bullhorn', type: 'candidate', name: 'Ada' } as const;
  store.insert(trackingRecords, { ...ada, emails: [], phoneNumbers: [] });
  store.update(meetings, $id, { externalContactId: contactIdOf(ada) });
  const noteTemplate = { categories: [{ ...EMPTY_CATEGORY, name: 'Visa' }], email: false };
  const { $id: meetingTypeId } = makeMeetingType(store, anna, { name: 'Screening', noteTemplate });
  await ask(anna, 'POST', functions.changeMeetingType(teamId, $id), { meetingTypeId });
  // Notes may be pushed more than once, so the latest push counts.
  const received = () => store.find(pushedNotes, { meetingId: $id }).at(-1)?.notes[0];
  await vi.waitFor(() => expect(received()).toEqual({ name: 'Visa', text: '<p>Typed: 150k</p>' }));
  // The late writers stop before the models do, so that they don't ask a server that is gone.
  stopWriting();
  models.stop();
});
