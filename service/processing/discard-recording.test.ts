import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MemberPreferences } from '../../src/preferences/preference-table.ts';
import { makeNote } from '../../tests/make-note.ts';
import { REFUSED, startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { dueTexts } from '../meetings/due-texts.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { recordings as finishedRecordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { addSampleCallerIds } from '../telephony/sample.ts';
import { notice, PART_REFUSED } from '../transcripts/notices.ts';
import { saveSpellings } from '../vocabulary/vocabulary.ts';
import { webhookEvents, webhooks } from '../webhooks/webhooks.ts';
import { discardRecording } from './discard-recording.ts';
import { startLateWriters } from './write-texts.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const { finishMeeting, restoreMeeting, sources, recordings } = endpoints.v1.teams.meetings;

/** A member with these preferences, whose meeting holds a typed note and a call. */
async function holdMeeting(preferences: Partial<MemberPreferences>, startTime = new Date().toISOString()) {
  const anna = add('Contributor');
  const { teamId } = anna;
  savePreferences(store, memberPreferencesId(teamId, anna.accountId), preferences);
  addSampleCallerIds(store, anna);
  const [number] = (await ask(anna, 'GET', endpoints.v1.teams.dialer.getCallerId(teamId))).data.phoneNumbers;
  // The start is now unless a test gives another, so a meeting that is ended right away has lasted
  // almost no time.
  const { $id } = makeMeeting(store, anna, { meeting: { startTime } });
  const ids = [teamId, $id] as const;
  return {
    anna,
    ids,
    $id,
    connect: () => ask(anna, 'POST', sources.connectConferenceCall(...ids), { phoneNumberId: number.$id }),
    end: () => ask(anna, 'POST', finishMeeting(...ids)),
    isCompleted: () => vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe('completed')),
    // Finds whatever is stored under a name with the meeting's id, be it sound as it was sent or a
    // finished recording.
    files: () => [...stored.keys()].filter((name) => name.includes($id)),
  };
}

it("discards a recording once it was heard, also what arrives later; the team's spellings stand in the transcript", async () => {
  const { anna, ids, $id, connect, end, isCompleted, files } = await holdMeeting({
    discardAudioRecording: true,
  });
  // Both words become the same name, so where the talk has one right after the other, the
  // transcript reads "Danyell Danyell".
  saveSpellings(store, ids[0], [{ to: 'Danyell', from: ['daniel', 'Hi'] }]);
  await connect();
  await end();
  // Without seeing files first, finding none later would prove nothing.
  await vi.waitFor(() => expect(files()).not.toEqual([]));
  await isCompleted();
  expect(store.get(meetingContents, $id)?.speechData?.[0]?.text).toContain('Danyell Danyell');
  expect(files()).toEqual([]);
  const gone = { status: 404, code: 'recording_discarded' };
  expect(await ask(anna, 'GET', recordings.getRecordingUrl(...ids))).toMatchObject(gone);

  // Ending it again without new sound is accepted and changes nothing: the place for local sound
  // is still refused, while the one for the rest is given below.
  expect((await end()).status).toBe(204);
  expect(await ask(anna, 'GET', sources.getUploadSourceUrl(...ids, 'local', false))).toMatchObject(gone);
  const before = store.get(meetingContents, $id)!.speechData!;
  expect((await ask(anna, 'GET', sources.getUploadSourceUrl(...ids, 'rest', false))).status).toBe(200);
  // Stored directly, as sound that reaches storage after the recording was discarded.
  stored.set(`recordings/${$id}/local`, readTalk(BROUGHT_TALK));
  const models = await startModels({
    hear: () => ({ segments: [{ start: 0, end: 1, text: 'Daniel was offline.' }] }),
    write: () => REFUSED(),
  });
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  // Only this copy of the service knows the models; the shared settings stay as they were.
  const stopWriting = startLateWriters({ ...service, settings: { ...service.settings, ...models.settings } });
  expect((await end()).status).toBe(204);
  await vi.waitFor(() => expect(files()).toEqual([]));
  stopWriting();
  models.stop();
  const after = store.get(meetingContents, $id)!.speechData!;
  // Late sound may add lines, but must leave those already heard as they are.
  expect(after.slice(0, before.length)).toEqual(before);
  expect(after[before.length]?.text).toBe('Danyell was offline.');
  // The model counts from the beginning of the late sound and says 0, so the line has to be moved
  // behind what was heard before.
  expect(after[before.length]?.start).toBeGreaterThanOrEqual(before.at(-1)!.end);
  expect(await ask(anna, 'GET', recordings.getRecordingUrl(...ids))).toMatchObject(gone);
});

it('discards also a recording that nothing could hear, and says so in the transcript’s place', async () => {
  const { anna, ids, $id, end, isCompleted, files } = await holdMeeting({ discardAudioRecording: true });
  // This is real sound, and no speech model is set, so nothing can turn it into words.
  stored.set(`recordings/${$id}/local`, readTalk(BROUGHT_TALK));
  await end();
  await isCompleted();
  expect(files()).toEqual([]);
  const gone = { status: 404, code: 'recording_discarded' };
  expect(await ask(anna, 'GET', recordings.getRecordingUrl(...ids))).toMatchObject(gone);
  const notice = { isNotice: true, text: expect.stringContaining('discarded after processing') };
  // The array must match in length too, so the notice is the transcript's only line.
  expect(store.get(meetingContents, $id)?.speechData).toMatchObject([notice]);
});

it('says only of a part that it could not be heard, where others were', async () => {
  const said = { speaker: '', text: 'Hello', start: 0, end: 900 };
  const speechData = [said, notice('This recording has no transcript: nobody speaks in it.', 60, 120)];
  const anna = add('Contributor');
  const meeting = makeMeeting(store, anna, { contents: { speechData } });
  const { $id } = meeting;
  savePreferences(store, memberPreferencesId(anna.teamId, anna.accountId), { discardAudioRecording: true });
  // The record is enough here: no sound is stored for it, so none can have arrived beyond what was
  // used.
  store.insert(finishedRecordings, { $id, name: 'a', contentType: 'audio/webm', duration: 120 });
  // Called directly, with no transcript due and no entry among the unheard meetings, so that
  // neither of these ends it early.
  await discardRecording(service, meeting);
  expect(store.get(finishedRecordings, $id)).toBeUndefined();
  // Since one line was said, the notice gets the text for a part and not the one for a whole
  // recording. Only its text is replaced; the times 60 and 120 stay.
  expect(store.get(meetingContents, $id)?.speechData).toEqual([said, notice(PART_REFUSED, 60, 120)]);
});

it('deletes a meeting that its owner finds too short, and writes its notes once it is restored', async () => {
  // The meeting starts now and is ended at once, well below the 60 seconds.
  const { anna, ids, $id, end, isCompleted } = await holdMeeting({ shortMeetingDuration: 60 });
  const meetingNotes = [makeNote('A', { manualNote: '<p>Four weeks.</p>', detailLevel: 0 })];
  store.update(meetingContents, $id, { meetingNotes });
  const [teamId] = ids;
  const webhook = { name: 'CRM', url: 'https://crm.example', eventTypes: ['meeting.completed' as const] };
  store.insert(webhooks, { ...webhook, teamId, status: 'enabled', secret: '' });
  // Gives the first note's text from each event written for the team's webhook, so an empty list
  // means that nobody was told.
  const told = () => store.find(webhookEvents, { teamId }).map(({ payload }) => payload.notes[0]?.text);
  await end();
  await isCompleted();
  expect(store.get(meetings, $id)?.deletionId).toBeTruthy();
  const written = () => store.get(meetingContents, $id)?.meetingNotes?.[0]?.combinedNote;
  expect(written()).toBeNull();
  // isReady in announce-meeting.ts refuses a meeting with a deletionId, so the announcement is
  // kept until it is restored.
  expect(told()).toEqual([]);

  expect((await ask(anna, 'POST', restoreMeeting(...ids))).status).toBe(204);
  const stopWriting = startLateWriters(service);
  await vi.waitFor(() => expect(written()).toContain('Four weeks'));
  // The event has to come after the notes, since it carries their text, and it comes just once.
  await vi.waitFor(() => expect(told()).toEqual([written()]));
  stopWriting();
});

it('keeps a meeting that lasted long enough, however little of it was recorded', async () => {
  // It began 61 seconds ago, one more than the limit, although nothing at all is recorded.
  const { $id, end, isCompleted } = await holdMeeting(
    { shortMeetingDuration: 60 },
    new Date(Date.now() - 61_000).toISOString(),
  );
  await end();
  await isCompleted();
  expect(store.get(meetings, $id)?.deletionId).toBeNull();
});

it('deletes no meeting as too short, and no sound, of which the rest arrives later', async () => {
  const talk = readTalk(BROUGHT_TALK);
  // The first quarter of the file, as storage holds it while the rest is still on its way.
  const beginning = talk.subarray(0, talk.length / 4);
  const preferences = { shortMeetingDuration: 60, discardAudioRecording: true };
  // One meeting gets the rest while its beginning is being heard, the other only after it was
  // completed and deleted.
  const [early, late] = [await holdMeeting(preferences), await holdMeeting(preferences)];
  const models = await startModels({
    hear: () => {
      // It comes while the beginning is being heard.
      stored.set(`recordings/${early.$id}/local`, talk);
      return { segments: [{ start: 0, end: 1, text: 'Hello' }] };
    },
    write: () => 'Hello',
  });
  // The meetings are ended by requests to the shared service, so the models must be in its own
  // settings; the last line of the test takes them out again.
  Object.assign(service.settings, models.settings);
  stored.set(`recordings/${early.$id}/local`, beginning);
  await early.end();
  await early.isCompleted();
  const lengthOf = ({ $id }: typeof early) => store.get(meetings, $id)?.duration;
  expect(store.get(meetings, early.$id)?.deletionId).toBeNull();
  expect(lengthOf(early)).toBeGreaterThan(60);
  // More had arrived than was used, in which case discardRecording returns false and removes
  // nothing.
  expect(early.files()).not.toEqual([]);

  // Nothing was sent yet, so this one counts as too short.
  await late.end();
  await late.isCompleted();
  expect(store.get(meetings, late.$id)?.deletionId).toBeTruthy();
  stored.set(`recordings/${late.$id}/local`, talk);
  // Ending it again with the sound in place brings the meeting back, and its length is now that of
  // the talk.
  await late.end();
  expect(store.get(meetings, late.$id)?.deletionId).toBeNull();
  expect(lengthOf(late)).toBeGreaterThan(60);
  models.stop();
  // The tests that follow count on a service without models.
  Object.assign(service.settings, { speechModel: undefined, languageModel: undefined });
});

it('leaves a recording that was kept, although its owner has those discarded that come later', async () => {
  const { anna, ids, $id, connect, end, isCompleted, files } = await holdMeeting({});
  await connect();
  await end();
  await isCompleted();
  expect(store.get(meetings, $id)?.hasSampleTalk).toBe(true);
  // Changed only after the recording was finished. A recording marked with isToStay is kept by
  // keepsNoRecording whatever the preference says now.
  savePreferences(store, memberPreferencesId(ids[0], anna.accountId), { discardAudioRecording: true });
  stored.set(`recordings/${$id}/local`, readTalk(BROUGHT_TALK));
  await end();
  // What was really recorded takes the sample's place.
  expect(store.get(meetings, $id)?.hasSampleTalk).toBe(false);
  // While this entry stands, discardRecording leaves the sound alone, as the transcript is still
  // to be made from it.
  expect(store.get(dueTexts, $id)?.from).toBe('transcrpt');
  const models = await startModels({ hear: () => ({ segments: [] }), write: () => '' });
  const stopWriting = startLateWriters({ ...service, settings: { ...service.settings, ...models.settings } });
  // Only when the due text is gone has the late writing run its course, so the files are looked at
  // after that.
  await vi.waitFor(() => expect(store.get(dueTexts, $id)).toBeUndefined());
  stopWriting();
  models.stop();
  expect(files()).not.toEqual([]);
});
