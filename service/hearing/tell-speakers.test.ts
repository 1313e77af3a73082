/*
 * Runs `tellSpeakers` on a sample talk whose transcript is known. The first test takes the
 * speakers out of that transcript, merges its lines and expects each word back with its speaker.
 * The second makes cutting fail for the first minute and expects only later lines to get a
 * speaker.
 */
import path from 'node:path';
import { expect, it } from 'vitest';
import { ModelFailure } from '../models/model-server.ts';
import { BROUGHT_TALK, readTalkTranscript } from '../recordings/sample-talk.ts';
import type { HeardLine } from '../transcripts/hear-recording.ts';
import { openRecording } from './open-recording.ts';
import { tellSpeakers } from './tell-speakers.ts';

const TALK = path.join(import.meta.dirname, '../recordings/sample-talks', BROUGHT_TALK);

it('gives what another model has heard to whoever says it, and leaves out what nobody said', async () => {
  const said = readTalkTranscript(BROUGHT_TALK);
  // Such models put short questions and their answers into one line.
  const lines = said.reduce<HeardLine[]>((all, { text, start, end }) => {
    const last = all.at(-1);
    // A line grows while it spans less than 8 s: one from 0 to 3000 takes in the next if that ends
    // at 7000, not at 8000.
    if (last && end - last.start < 8000) all.splice(-1, 1, { ...last, text: `${last.text} ${text}`, end });
    else all.push({ speaker: '', text, start, end });
    return all;
  }, []);
  const recording = await openRecording(TALK);
  const end = recording.duration * 1000;
  // Starting 600 ms after the end keeps it beyond the `MARGIN` of 500, so no speech within the
  // recording counts for its four words.
  const invented = { speaker: '', text: 'Thank you for watching!', start: end + 600, end: end + 3000 };
  const talk = await tellSpeakers(recording, [...lines, { ...invented, isDoubted: true }]);
  expect(talk.voices.size).toBe(2);

  const words = (all: string[]) => all.flatMap((text) => text.split(/\s+/));
  const saidBy = [...new Set(said.map(({ speaker }) => speaker))].map((speaker) =>
    words(said.filter((line) => line.speaker === speaker).map(({ text }) => text)),
  );
  const heardOf = [...talk.voices.keys()].map((who) =>
    words(talk.lines.filter((line) => line.who === who).map(({ text }) => text)),
  );
  // Words are compared, not lines, as these are parted anew; speakers must also come in the same
  // order.
  expect(heardOf).toEqual(saidBy);
});

it('leaves a transcript as it is where a part of the recording is damaged', async () => {
  const recording = await openRecording(TALK);
  // It has to be a `ModelFailure`: any other error would end the whole run instead of marking the
  // piece as unheard.
  const cut: typeof recording.cut = (from, to) =>
    from < 60 ? Promise.reject(new ModelFailure(422, 'recording_unreadable')) : recording.cut(from, to);
  const lines = [10, 70].map((second) => ({
    speaker: '',
    text: 'Yes.',
    start: second * 1000,
    end: (second + 4) * 1000,
    isDoubted: true,
  }));
  const talk = await tellSpeakers({ ...recording, cut }, lines);
  // The first line is doubted too, yet stays, because unheard places are looked at before invented
  // lines are dropped.
  expect(talk.lines.map(({ who }) => who !== undefined)).toEqual([false, true]);
});
