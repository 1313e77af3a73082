/*
 * Tells speakers by members' voice samples, with hearing replaced: a sample is a single byte, the
 * number of a person, and voices match when their numbers do. The tests share one team and one
 * meeting, and the second counts on Ben's latest sample having been heard in the first.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { hearPiece } from '../hearing/ears.ts';
import { packVoices } from '../hearing/voices.ts';
import { makeMeeting } from '../meetings/meetings.ts';
import { knowVoices } from './know-voices.ts';

vi.mock('../hearing/ears.ts');

/** Each number is the voice of somebody else. */
const voiceOf = (person: number) =>
  Float32Array.from({ length: 40 }, (_, index) => (index === person ? 30 : 0));

// A sample's file holds the number of whoever reads it aloud.
vi.mocked(hearPiece).mockImplementation(async ({ file }) => ({
  lines: [],
  turns: [{ start: 0, end: 9, voices: packVoices([{ start: 0, end: 9, voice: voiceOf(file[0]!) }], 0) }],
  isUnclear: false,
  until: 9,
}));
// Only the counted calls are forgotten; the implementation set above stays.
beforeEach(() => {
  vi.mocked(hearPiece).mockClear();
});

const { service, store, ask, add } = serviceInMemory();

async function readAloud(member: ReturnType<typeof add>, person: number) {
  const voiceBiometric = Buffer.of(person).toString('base64');
  await ask(member, 'POST', endpoints.v1.functions.storeVoiceBiometrics, { index: 0, voiceBiometric });
}

const anna = add('Contributor', undefined, 'Anna');
const ben = add('Contributor', anna.teamId, 'Ben');
const meeting = makeMeeting(store, anna);
const talk = new Map([
  [1, voiceOf(1)],
  [2, voiceOf(2)],
]);

it('knows members by their samples, also a colleague who was not invited, and hears each sample once', async () => {
  // Without a sample, a member is neither known nor absent.
  expect(await knowVoices(service, meeting, talk)).toEqual({ known: new Map(), absent: [] });
  await readAloud(anna, 1);
  await readAloud(ben, 2);
  const both = {
    known: new Map([
      [1, 'Anna'],
      [2, 'Ben'],
    ]),
    absent: [],
  };
  expect(await knowVoices(service, meeting, talk)).toEqual(both);
  expect(await knowVoices(service, meeting, talk)).toEqual(both);
  expect(hearPiece).toHaveBeenCalledTimes(2);

  // Voice 3 isn't in the talk, so speaker 2 loses the name and Ben is absent.
  await readAloud(ben, 3);
  expect(await knowVoices(service, meeting, talk)).toEqual({
    known: new Map([[1, 'Anna']]),
    absent: ['Ben'],
  });
});

it('hears the samples of a large team over several meetings', async () => {
  for (let number = 0; number < 8; number++)
    await readAloud(add('Contributor', anna.teamId, `Member ${number}`.replace(' ', '')), 10 + number);
  // None of the eight is expected to speak, so this hears `MOST_HEARD`, five, and the next call
  // the other three: 5 + 3 = 8. Anna and Ben were heard before and take no place.
  await knowVoices(service, meeting, talk);
  const { length } = vi.mocked(hearPiece).mock.calls;
  expect(length).toBeLessThan(8);
  await knowVoices(service, meeting, talk);
  expect(hearPiece).toHaveBeenCalledTimes(8);
});
