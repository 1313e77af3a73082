/*
 * Follows a recording that nothing can hear: first it gets a notice in place of a transcript,
 * then, once a speech server is set, the real words. `hearUnheard` queues the meeting again, and
 * the late writers do the work in the background, so both are needed for the transcript to arrive.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { recordingName } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { BUILT_IN } from '../server/settings.ts';
import { hearUnheard } from './unheard.ts';
import { startLateWriters } from './write-texts.ts';

const { service, store, stored, ask, add } = serviceInMemory();

it('guesses no other language than English, and hears the talk once something can', async () => {
  service.settings.speechModel = BUILT_IN;
  const anna = add('Contributor');
  const { teamId, $id } = makeMeeting(store, anna);
  // Must be saved before the meeting ends. Without languages, or with English among them, the
  // built-in model would be let at the talk.
  savePreferences(store, memberPreferencesId(teamId, anna.accountId), { callLanguageCodes: ['de', 'fr'] });
  stored.set(recordingName($id, 'local'), readTalk(BROUGHT_TALK));
  await ask(anna, 'POST', endpoints.v1.teams.meetings.finishMeeting(teamId, $id));
  const lines = () => store.get(meetingContents, $id)?.speechData;
  await vi.waitFor(() =>
    expect(lines()).toMatchObject([{ isNotice: true, text: expect.stringMatching(/English only/) }]),
  );

  const stopWriting = startLateWriters(service);
  // Nothing has changed yet, so `whyUnheard` still gives a reason and the meeting stays on the
  // list. Were it dropped here, the second call would find nothing to queue.
  hearUnheard(service);
  const models = await startModels({
    hear: () => ({ segments: [{ start: 0, end: 1, text: 'Guten Tag' }] }),
    write: () => '',
  });
  service.settings.speechModel = models.settings.speechModel;
  hearUnheard(service);
  await vi.waitFor(() => expect(lines()).toMatchObject([{ text: 'Guten Tag' }]));
  stopWriting();
  models.stop();
});
