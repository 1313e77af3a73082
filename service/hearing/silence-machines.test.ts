/*
 * Lays a machine's sound into the middle of a person's talk and checks that finding and silencing
 * together wipe out that sound alone. Both come through `decodeSound`, so their samples can be
 * joined in one array. `silenceMachines` overwrites the side it is given, while `person` keeps its
 * own samples to compare with.
 */
import { readFileSync } from 'node:fs';
import { BufferTarget } from 'mediabunny';
import { expect, it } from 'vitest';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import { decodeSound, SAMPLE_RATE } from './decode-sound.ts';
import { findMachines, silenceMachines } from './silence-machines.ts';

/** Somebody who talks of recording the call, among other things. */
async function readPerson(): Promise<Float32Array> {
  const { stored, files } = filesInMemory();
  stored.set('talk', readTalk(BROUGHT_TALK));
  const target = new BufferTarget();
  await cutRecording(files, 'talk', { from: 0, to: 60 }, () => target, DECODED);
  return (await decodeSound(new Uint8Array(target.buffer!)))[0];
}

/**
 * Without `before`, each sample is measured against 0, so the count is of samples that can still
 * be heard.
 */
const countChanges = (sound: Float32Array, before?: Float32Array) =>
  sound.filter((sample, index) => Math.abs(sample - (before?.[index] ?? 0)) > 0.01).length;

it.each(['recording-consent-en_US', 'recording-consent-fr_FR', 'voice'])(
  'silences %s, and no word of a person before and after it',
  async (name) => {
    const person = await readPerson();
    const [machine] = await decodeSound(
      readFileSync(new URL(`../telephony/sounds/${name}.webm`, import.meta.url)),
    );
    // It is a bit softer than it was made, and there is a moment's silence around it.
    const moment = SAMPLE_RATE / 20;
    // With the 50 ms of silence the machine starts at 30.057 s, off both the 20 ms frames and the
    // half-second places at which `findMachines` compares.
    const start = Math.round(30.007 * SAMPLE_RATE);
    const end = start + machine.length + 2 * moment;
    const side = new Float32Array(end + person.length - start);
    side.set(person.subarray(0, start));
    side.set(
      machine.map((sample) => sample * 0.7),
      start + moment,
    );
    // The talk goes on after the gap with no sample lost: what was at `start` now lies at `end`.
    side.set(person.subarray(start), end);
    silenceMachines(side, await findMachines(side));
    expect(countChanges(side.subarray(start, end))).toBe(0);
    expect(countChanges(side.subarray(0, start), person)).toBe(0);
    expect(countChanges(side.subarray(end), person.subarray(start))).toBe(0);
  },
);
