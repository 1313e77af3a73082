/*
 * Lets a recording arrive 5003 bytes at a time and cuts five seconds near its end after each step.
 * Once everything is there, the same seconds are cut from the finished file, and the fingerprints
 * must agree. So both ways must leave out the same pauses and count time alike.
 */
import { BufferTarget } from 'mediabunny';
import { expect, it, vi } from 'vitest';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { cutRecording, DECODED } from './cut-recording.ts';
import { finishRecording } from './finish-recording.ts';
import { GrowingRecording } from './growing-recording.ts';

const { stored, files } = filesInMemory();

it('has each sound at its second of the finished recording, and reads little of what it had before', async () => {
  // The browser stood still for a while, and a page from before an update was opened anew.
  const standsStill = (packet: number) => packet > 1000 && packet < 1300;
  const local = Buffer.concat([recordInBrowser(1, 2500, standsStill), recordInBrowser(2, 1000)]);
  const growing = new GrowingRecording();
  const recorded = {
    size: () => files.size('local'),
    readPart: (start: number, end: number) => files.readPart('local', start, end),
  };
  const read = vi.spyOn(files, 'readPart');
  const sounds: { from: number; to: number; fingerprint?: string }[] = [];
  for (let size = 5003; size < local.length; size += 5003) {
    stored.set('local', local.subarray(0, size));
    const arrived = (await growing.read(recorded))!;
    // With 42.7 seconds there, this is 32.0005, and the cut begins at 27.0005. Below ten seconds
    // it is negative, before any sound.
    const to = Math.floor(arrived.duration) - 9.9995;
    sounds.push({ from: to - 5, to, fingerprint: (await arrived.cut(to - 5, to))?.fingerprint });
    // Takes effect at the next read, which then begins later in the file. Without it, the last
    // reads would span nearly all of it and break the limit below.
    arrived.leaveBehind(to - 5);
  }
  expect(await growing.read(recorded)).toBeUndefined();
  const longest = Math.max(...read.mock.calls.map(([, start, end]) => end - start));
  expect(longest).toBeLessThan(local.length / 2);

  stored.set('recordings/m/local', local);
  const { name } = (await finishRecording({ files }, 'm'))!;
  for (const { from, to, fingerprint } of sounds) {
    const sound = await cutRecording(files, name, { from, to }, () => new BufferTarget(), DECODED);
    expect(sound?.fingerprint).toBe(fingerprint);
  }
});
