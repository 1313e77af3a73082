/*
 * Checks that sound heard during a meeting and the rest heard at its end make up the whole
 * recording, with no packet lost or repeated. Each packet has a name made of its run and number,
 * and the mocked hearPiece gives these names as the spoken text. holdMeeting stores a part of the
 * sound, lets hearLiveMeetings work on it, stores the whole and finishes the meeting. The texts
 * kept in hearings can then be compared with the packets of the files.
 */
import { EncodedPacketSink } from 'mediabunny';
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { hearPiece } from '../hearing/ears.ts';
import { hearings } from '../meetings/hearings.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { openFile } from '../recordings/join-files.ts';
import { BUILT_IN } from '../server/settings.ts';
import { hearLiveMeetings } from './hear-live-meetings.ts';

vi.mock(import('../hearing/ears.ts'), async (importOriginal) => ({
  ...(await importOriginal()),
  hearPiece: vi.fn(),
  prepareEars: vi.fn(),
  expectRecording: vi.fn(),
}));

const { service, store, stored, ask, add } = serviceInMemory();
service.settings.speechModel = BUILT_IN;

/** Names of the packets in a file: their run and their number. */
async function packetsIn(file: Uint8Array): Promise<string[]> {
  const names: string[] = [];
  const track = await openFile(file).getPrimaryAudioTrack();
  for await (const { data } of new EncodedPacketSink(track!).packets()) names.push(`${data[1]}.${data[2]}`);
  return names;
}

/** Packets that are left for the piece after, since a word may be broken off. */
const REST = 30;

// Stands in for the model: of 100 packets it hears 70 unless the piece is the last, and reports 70
// × 0.06 = 4.2 seconds. With 30 packets or fewer it hears nothing and stays at 0.
vi.mocked(hearPiece).mockImplementation(async ({ file, isLast }) => {
  const packets = await packetsIn(file);
  const heard = isLast ? packets : packets.slice(0, -REST);
  const until = heard.length * 0.06;
  return { lines: [{ start: 0, end: until, text: heard.join(' ') }], turns: [], isUnclear: false, until };
});

/** Sound of a meeting by the names of its files. */
type Recorded = Record<string, Buffer>;

/** Records a meeting, has it heard, records the rest, and ends the meeting. Gives all packets as they were heard. */
async function holdMeeting(first: Recorded, whole: Recorded) {
  const anna = add('Contributor');
  const { teamId, $id } = makeMeeting(store, anna);
  const { status, finishMeeting } = endpoints.v1.teams.meetings;
  const keep = (sounds: Recorded) => {
    for (const [name, sound] of Object.entries(sounds)) stored.set(`recordings/${$id}/${name}`, sound);
  };
  keep(first);
  // Comes before hearLiveMeetings, which takes up only the meetings that heldMeetings gives.
  await ask(anna, 'GET', status.getStatus(teamId, $id));
  vi.mocked(hearPiece).mockClear();
  hearLiveMeetings(service);
  // An estimate at 12 bytes a packet: 12,000 bytes count as 1000 packets, or 60 seconds.
  const seconds = Object.values(first).reduce((sum, sound) => sum + sound.length / 12, 0) * 0.06;
  // Each until counts from the start of its own piece, so their sum is the time heard so far.
  // Calls still running add nothing.
  const heardSeconds = () =>
    vi
      .mocked(hearPiece)
      .mock.settledResults.reduce(
        (sum, { type, value }) => (type === 'fulfilled' ? sum + value.until : sum),
        0,
      );
  // Not the full length, as the last packets are held back while the sound may still grow.
  await vi.waitFor(() => expect(heardSeconds()).toBeGreaterThan(0.8 * seconds));

  // From here on, only the pieces heard after the first part are counted.
  vi.mocked(hearPiece).mockClear();
  keep(whole);
  await ask(anna, 'POST', finishMeeting(teamId, $id));
  await vi.waitFor(() => expect(store.get(meetings, $id)?.status).toBe('completed'));
  return {
    heard: store.get(hearings, $id)!.lines.flatMap(({ text }) => text.split(' ')),
    pieces: vi.mocked(hearPiece).mock.calls.length,
  };
}

it('hears a meeting while it goes on, and at its end the rest alone, no sound twice and none never', async () => {
  const before = recordInBrowser(1, 2000, (packet) => packet > 900 && packet < 1200);
  const after = recordInBrowser(2, 1000);
  const whole = Buffer.concat([before, after]);
  // Leaves off the last 3000 bytes, about 250 packets or 15 seconds by the estimate above.
  const { heard, pieces } = await holdMeeting({ local: whole.subarray(0, -3000) }, { local: whole });
  // Comparing whole lists in order shows a repeated packet as well as a missing one.
  expect(heard).toEqual([...(await packetsIn(before)), ...(await packetsIn(after))]);
  expect(pieces).toBe(1);
});

it('hears each of two people who record at once while both go on, and then the rest of both', async () => {
  const [one, other] = [recordInBrowser(1, 1500), recordInBrowser(2, 1200)];
  const { heard, pieces } = await holdMeeting(
    { 'sounds/1-one': one.subarray(0, -3000), 'sounds/2-other': other.subarray(0, -2000) },
    { 'sounds/1-one': one, 'sounds/2-other': other },
  );
  expect(heard).toEqual([...(await packetsIn(one)), ...(await packetsIn(other))]);
  // One closing piece for each of the two sounds.
  expect(pieces).toBe(2);
});
