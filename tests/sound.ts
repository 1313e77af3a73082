import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, type Page } from '@playwright/test';

const RATE = 48_000;
const frequencyOf = (step: number) => 300 + step * 50;

/** Writes a sound whose pitch rises each second, so that every second of a recording can be told apart. */
export function writeRisingTones(file: string, seconds: number, firstStep = 0): string {
  const samples = seconds * RATE;
  const wave = Buffer.alloc(44 + samples * 2);
  wave.write('RIFF', 0);
  wave.writeUInt32LE(36 + samples * 2, 4);
  wave.write('WAVEfmt ', 8);
  wave.writeUInt32LE(16, 16);
  wave.writeUInt16LE(1, 20);
  wave.writeUInt16LE(1, 22);
  wave.writeUInt32LE(RATE, 24);
  wave.writeUInt32LE(RATE * 2, 28);
  wave.writeUInt16LE(2, 32);
  wave.writeUInt16LE(16, 34);
  wave.write('data', 36);
  wave.writeUInt32LE(samples * 2, 40);
  let phase = 0;
  for (let sample = 0; sample < samples; sample++) {
    phase += (2 * Math.PI * frequencyOf(firstStep + Math.floor(sample / RATE))) / RATE;
    wave.writeInt16LE(Math.round(Math.sin(phase) * 16_000), 44 + sample * 2);
  }
  mkdirSync(path.dirname(file), { recursive: true });
  // Renamed at the end, since another worker's browser may be playing it.
  const fresh = `${file}.${process.pid}`;
  writeFileSync(fresh, wave);
  renameSync(fresh, file);
  return file;
}

/** Lengths of a recording's pitches in tenths of a second, as [step, tenths] in their order. */
export async function readTones(page: Page, recording: Buffer, channel = 0): Promise<[number, number][]> {
  return page.evaluate(
    async ([content, wanted]) => {
      const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
      const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(bytes.buffer);
      const samples = sound.getChannelData(wanted);
      const tones: [number, number][] = [];
      for (let start = 0; start + 4800 <= samples.length; start += 4800) {
        let crossings = 0;
        for (let index = start + 1; index < start + 4800; index++) {
          if (samples[index - 1]! < 0 !== samples[index]! < 0) crossings++;
        }
        const step = Math.round((crossings * 5 - 300) / 50);
        const last = tones.at(-1);
        if (last?.[0] === step) last[1]++;
        else tones.push([step, 1]);
      }
      return tones;
    },
    [recording.toString('base64'), channel] as const,
  );
}

/** How loud a recording's channels are, as the mean of their squared samples. */
export const readLoudness = (page: Page, recording: Buffer): Promise<number[]> =>
  page.evaluate(async (content) => {
    const bytes = Uint8Array.from(atob(content), (character) => character.charCodeAt(0));
    const sound = await new OfflineAudioContext(1, 1, 48_000).decodeAudioData(bytes.buffer);
    return Array.from({ length: sound.numberOfChannels }, (_, channel) => {
      const samples = sound.getChannelData(channel);
      return samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length;
    });
  }, recording.toString('base64'));

/** How many seconds of sound the browser has kept so far, sent or not. */
const countKept = (page: Page) =>
  page.evaluate(
    () =>
      new Promise<number>((resolve) => {
        const opening = indexedDB.open('recordings');
        opening.onsuccess = () => {
          const change = opening.result.transaction('pieces', 'readwrite');
          // Another one would get the next number. It isn't kept.
          const next = change.objectStore('pieces').add({ meetingId: '' });
          next.onsuccess = () => {
            change.abort();
            opening.result.close();
            resolve(Number(next.result) - 1);
          };
        };
      }),
  );

/** Waits until a page that records has kept this many seconds more, however long that takes it. */
export async function keepRecording(page: Page, seconds: number): Promise<void> {
  const first = await countKept(page);
  await expect.poll(() => countKept(page)).toBeGreaterThan(first + seconds);
}

declare global {
  /** Every track that the page was given. */
  var tracks: MediaStreamTrack[];
  var waitForMicrophone: () => Promise<void>;
}

/**
 * Keeps the tracks that the page opens, to see whether they are let go, and to take one away. A
 * microphone comes once `isThere` has settled.
 */
export async function watchMicrophones(page: Page, isThere = Promise.resolve()): Promise<void> {
  await page.exposeFunction('waitForMicrophone', () => isThere);
  await page.addInitScript(() => {
    globalThis.tracks = [];
    const devices = navigator.mediaDevices;
    const open = devices?.getUserMedia.bind(devices);
    if (!open) return;
    devices.getUserMedia = async (wanted) => {
      await waitForMicrophone();
      const stream = await open(wanted);
      tracks.push(...stream.getTracks());
      return stream;
    };
  });
}

export const countOpenMicrophones = (page: Page) =>
  page.evaluate(() => tracks.filter(({ readyState }) => readyState === 'live').length);

declare global {
  /** Microphones of the page by their names, and what they hear: nothing while they are muted or unplugged. */
  var microphones: Map<string, GainNode>;
  var unplug: (name: string) => void;
  var plugIn: (name: string) => void;
}

/**
 * Gives the page microphones that can be unplugged and muted. All hear one sound whose pitch rises each second from now on, also
 * across reloads, so that each second that is missing from a recording shows. Returns the function that counts the seconds.
 */
export async function plugMicrophones(page: Page, ...names: string[]): Promise<() => number> {
  const start = Date.now();
  await page.addInitScript(
    ([start, lowest, rise, plugged]) => {
      const devices = navigator.mediaDevices;
      if (!devices) return;
      const graph = new AudioContext();
      const sound = new OscillatorNode(graph);
      for (let step = 0; step < 120; step++) {
        const time = graph.currentTime + (start + step * 1000 - Date.now()) / 1000;
        if (time >= -1) sound.frequency.setValueAtTime(lowest + step * rise, Math.max(time, 0));
      }
      sound.start();
      const opened: { name: string; track: MediaStreamTrack }[] = [];
      globalThis.microphones = new Map();
      globalThis.plugIn = (name) => {
        const gain = new GainNode(graph, { gain: 0.5 });
        sound.connect(gain);
        microphones.set(name, gain);
        devices.dispatchEvent(new Event('devicechange'));
      };
      globalThis.unplug = (name) => {
        microphones.delete(name);
        for (const { track } of opened.filter(
          (one) => one.name === name && one.track.readyState === 'live',
        )) {
          track.stop();
          track.dispatchEvent(new Event('ended'));
        }
        devices.dispatchEvent(new Event('devicechange'));
      };
      for (const name of plugged) plugIn(name);
      devices.enumerateDevices = async () =>
        [...microphones.keys()].map(
          (name) => ({ kind: 'audioinput', deviceId: name, groupId: name, label: name }) as MediaDeviceInfo,
        );
      devices.getUserMedia = async (wanted) => {
        const { deviceId } = (wanted as { audio: { deviceId?: { exact: string } } }).audio;
        const name = deviceId?.exact ?? [...microphones.keys()][0] ?? '';
        const microphone = microphones.get(name);
        if (!microphone) throw new DOMException('Requested device not found', 'NotFoundError');
        const output = graph.createMediaStreamDestination();
        microphone.connect(output);
        const [track] = output.stream.getAudioTracks();
        Object.defineProperty(track, 'label', { value: name });
        opened.push({ name, track: track! });
        return output.stream;
      };
    },
    [start, frequencyOf(0), frequencyOf(1) - frequencyOf(0), names] as const,
  );
  return () => Math.floor((Date.now() - start) / 1000);
}
