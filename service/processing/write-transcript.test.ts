/*
 * Checks what `writeTranscript` leaves in a meeting's contents: the lines that were there, a
 * notice, or newly heard text in the spelling of a country. Meeting and recording are stored under
 * the same id before it is called, as it returns at once when either is lacking.
 */
import { expect, it } from 'vitest';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { writeTranscript } from './write-transcript.ts';

const { service, store, stored, add } = serviceInMemory();

it('keeps what was heard when sound comes late and no server hears it', async () => {
  const heard = [{ speaker: '', text: 'Hello', start: 0, end: 900 }];
  const { $id } = makeMeeting(store, add('Contributor'), { contents: { speechData: heard } });
  const whole = { name: 'late', duration: 20, appended: 1, uploaded: 0, contentType: 'audio/webm' };
  store.insert(recordings, { $id, ...whole });
  // Nothing can hear the sound, so `whyUnheard` gives a reason, and `writeTranscript` returns
  // before a notice could replace spoken lines.
  await writeTranscript(service, $id);
  expect(store.get(meetingContents, $id)?.speechData).toEqual(heard);

  store.update(meetingContents, $id, { speechData: null });
  await writeTranscript(service, $id);
  expect(store.get(meetingContents, $id)?.speechData).toMatchObject([{ isNotice: true }]);
});

// Both talks are heard in the same British words. The +1 617 number makes the first one American,
// so “behaviour” becomes “behavior”, while “Colour” stays as part of a name.
it.each([
  ['+16175550100', 'Good behavior is my favorite, says Colour Partners an hour later.'],
  ['+442079460018', 'Good behaviour is my favourite, says Colour Partners an hour later.'],
])('spells a talk with %s as people do there', async (number, text) => {
  const said = 'Good behaviour is my favourite, says Colour Partners an hour later.';
  const { settings, stop } = await startModels({
    hear: () => ({ segments: [{ start: 0, end: 1, text: said }] }),
    write: () => '',
  });
  const { $id } = makeMeeting(store, add('Contributor'), { meeting: { phoneNumbers: [number] } });
  // `cutRecording` gets the recording's name to find the sound by, so both go by the number.
  stored.set(number, readTalk(BROUGHT_TALK));
  const recording = { name: number, duration: 20, appended: 1, uploaded: 0, contentType: 'audio/webm' };
  store.insert(recordings, { $id, ...recording });
  await writeTranscript({ ...service, settings: { ...service.settings, ...settings } }, $id);
  expect(store.get(meetingContents, $id)?.speechData).toMatchObject([{ text }]);
  stop();
});
