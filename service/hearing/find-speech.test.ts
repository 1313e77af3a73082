/*
 * Checks findSpeech on two sounds. One is computed: pulses at a steady pitch drive resonators
 * tuned to vowel tones, so the voice never changes its pitch. The other is put together from the
 * loud parts of a sample recording, so that a short gap made in it is the place to cut.
 */
import { expect, it } from 'vitest';
import { decodeSound, loudnessOf, SAMPLE_RATE } from './decode-sound.ts';
import { findSpeech } from './find-speech.ts';
import { openRecording } from './open-recording.ts';
import { isAfterPause } from './voices.ts';

const SECONDS = 30;

/** Main tones of a few vowels. */
const VOWELS = [
  [730, 1090, 2440],
  [270, 2290, 3010],
  [300, 870, 2240],
  [530, 1840, 2480],
];

/** Vowels that are spoken at one pitch, three a second, with a pause now and then. */
function speakEvenly(pitch: number): Float32Array {
  const sounds = VOWELS.map(() => [0, 0, 0].map(() => [0, 0] as [last: number, before: number]));
  // Damping per sample of a resonance 80 Hz wide; at 1, a tone would never fade after a pulse.
  const width = Math.exp((-Math.PI * 80) / SAMPLE_RATE);
  return new Float32Array(SECONDS * SAMPLE_RATE).map((_, index) => {
    const second = index / SAMPLE_RATE;
    const isPulse = Math.floor(second * pitch) > Math.floor((second - 1 / SAMPLE_RATE) * pitch);
    const place = second * 3;
    const vowel = Math.floor(place) % VOWELS.length;
    let sample = 0;
    for (const [number, tone] of VOWELS[vowel]!.entries()) {
      const sound = sounds[vowel]![number]!;
      const [last, before] = sound;
      const turn = 2 * Math.cos((2 * Math.PI * tone) / SAMPLE_RATE);
      sounds[vowel]![number] = [Number(isPulse) + width * turn * last - width ** 2 * before, last];
      sample += sounds[vowel]![number]![0] / (number + 1);
    }
    // Silent for the last 0.6 of every 3 seconds, which leaves 24 of 30 with sound, and zero where
    // one vowel gives way to the next.
    const loudness = second % 3 < 2.4 ? Math.sqrt(Math.sin(Math.PI * (place % 1))) : 0;
    return 0.05 * sample * loudness;
  });
}

it('goes on hearing somebody who speaks at one pitch', async () => {
  const speech = await findSpeech(speakEvenly(110));
  const heard = speech.reduce((sum, { start, end }) => sum + end - start, 0);
  expect(heard).toBeGreaterThan(SECONDS / 2);
});

it('cuts whoever speaks for a minute without a pause where it is quietest, so that both parts are heard apart', async () => {
  const { cut } = await openRecording('service/recordings/sample-talks/phone-screen.webm');
  const [talk] = await decodeSound((await cut(0, 89))!.bytes);
  const size = SAMPLE_RATE / 50;
  const parts = Array.from({ length: talk.length / size }, (_, index) =>
    talk.slice(index * size, (index + 1) * size),
  );
  const spoken = parts.filter((part) => loudnessOf(part) > size / 2500).slice(0, 60 * 50);
  const quiet = 31.5;
  // Silences parts 1570 to 1579, in place. These 0.2 seconds are shorter than the 0.3 that end a
  // stretch, so the cut for length has to find them: in a stretch of 60 seconds, it searches from
  // about 26.7 to 40.
  for (const part of spoken.slice((quiet - 0.1) * 50, (quiet + 0.1) * 50)) part.fill(0);
  const sound = Float32Array.from(spoken.flatMap((part) => [...part]));
  const [first, second, ...others] = await findSpeech(sound);
  expect(others).toEqual([]);
  expect(first!.end).toBeCloseTo(quiet, 0);
  expect(isAfterPause(second!, first)).toBe(true);
});
