/*
 * Puts files for a meeting into a store in memory, has them finished or checked, and looks at what
 * comes out. Sounds made by `record` carry a mark in each packet, and `listen` reads these marks
 * back from the finished file, so order, losses and gaps show without decoding any sound. That
 * works only where packets are copied as they are. Files that get another form are judged by
 * content type and length instead. Most of the lengths expected are numbers of packets times
 * `PACKET_SECONDS`.
 */
import { readFileSync } from 'node:fs';
import {
  BufferSource,
  BufferTarget,
  EncodedAudioPacketSource,
  EncodedPacket,
  EncodedPacketSink,
  Input,
  MP4,
  Mp4OutputFormat,
  MpegTsOutputFormat,
  Output,
  WEBM,
  WebMOutputFormat,
} from 'mediabunny';
import { beforeEach, expect, it, vi } from 'vitest';
import { recordInBrowser } from '../../tests/browser-recording.ts';
import { makeVideo } from '../../tests/make-video.ts';
import { filesInMemory } from '../../tests/service-in-memory.ts';
import { checkUpload, finishRecording } from './finish-recording.ts';
import { readTalk } from './sample-talk.ts';
import { FIRST_SOUND } from './split-recording.ts';

const PACKET_SECONDS = 0.06;
const { stored, files } = filesInMemory();

// Nearly all tests use the meeting `m`, so a file left in the store would be joined into the
// recording of the next test.
beforeEach(() => stored.clear());

/** A file as a browser's recorder makes it; each packet holds its mark and its number. */
async function record(mark: number, from: number, to: number): Promise<Buffer> {
  const target = new BufferTarget();
  // With `appendOnly`, nothing already written is changed later, as in a stream that is sent while
  // it is still being recorded.
  const output = new Output({ format: new WebMOutputFormat({ appendOnly: true }), target });
  const source = new EncodedAudioPacketSource('opus');
  output.addAudioTrack(source, { name: `recorder ${mark}` });
  await output.start();
  const meta = { decoderConfig: { codec: 'opus', numberOfChannels: 2, sampleRate: 48_000 } };
  for (let number = from; number < to; number++) {
    // `listen` tells recordings apart by the second byte alone, so two that are to be told apart
    // need different marks. The number makes packets of one recording differ.
    const data = new Uint8Array([0xfc, mark, number]);
    // Times count from packet 0, not from `from`: a recording from 200 on has its first packet at
    // 12 seconds.
    await source.add(new EncodedPacket(data, 'key', number * PACKET_SECONDS, PACKET_SECONDS), meta);
  }
  await output.finalize();
  return Buffer.from(target.buffer!);
}

/** Marks of the finished file's packets, with how many follow each other without a gap. */
async function listen(name: string): Promise<[number, number][]> {
  // Only WebM is opened here, so this can't be used for a finished file that is MP4.
  const input = new Input({ formats: [WEBM], source: new BufferSource(stored.get(name)!) });
  const heard: [number, number][] = [];
  let end = 0;
  for await (const packet of new EncodedPacketSink((await input.getPrimaryAudioTrack())!).packets()) {
    // Each packet must begin where the last one ended, within 5 ms, and the first one at 0. A gap
    // or an overlap fails here, before any marks are compared.
    expect(packet.timestamp).toBeCloseTo(end, 2);
    end = packet.timestamp + packet.duration;
    const last = heard.at(-1);
    // Only neighbours are counted together. If packets of two recordings alternated, the list
    // would have many short runs instead of one for each mark.
    if (last && last[0] === packet.data[1]) last[1]++;
    else heard.push([packet.data[1]!, 1]);
  }
  return heard;
}

it('is nothing when nothing was recorded', async () => {
  expect(await finishRecording({ files }, 'm')).toBeUndefined();
  // An empty file counts as none, because files of size 0 are left out before anything is made.
  stored.set('recordings/m/local', Buffer.alloc(0));
  expect(await finishRecording({ files }, 'm')).toBeUndefined();
});

it('joins what was recorded before and after an interruption', async () => {
  stored.set('recordings/m/local', Buffer.concat([await record(1, 0, 50), await record(2, 0, 50)]));
  const finished = await finishRecording({ files }, 'm');
  expect(finished).toMatchObject({ contentType: 'audio/webm' });
  expect(finished?.duration).toBeCloseTo(100 * PACKET_SECONDS);
  expect(await listen(finished!.name)).toEqual([
    [1, 50],
    [2, 50],
  ]);
});

/**
 * A recording in three pieces, as it arrives when another device writes in between: each has the beginning, and
 * goes on wherever the last one broke off.
 */
function cut(file: Buffer): [Buffer, Buffer, Buffer] {
  const cluster = Buffer.from('1f43b675', 'hex');
  const soundStart = file.indexOf(cluster);
  const head = file.subarray(0, soundStart);
  // Both cuts fall inside a cluster, 71 bytes after the start of the first and 90 after that of
  // the second, so no piece ends where a cluster does. The file must have two clusters: 40 packets
  // last 2.4 seconds.
  const [first, second] = [soundStart + 71, file.indexOf(cluster, soundStart + 1) + 90];
  return [
    file.subarray(0, first),
    Buffer.concat([head, file.subarray(first, second)]),
    Buffer.concat([head, file.subarray(second)]),
  ];
}

it('tells two devices apart that recorded at the same time', async () => {
  const [one, other] = [cut(await record(1, 0, 40)), cut(await record(2, 0, 40))];
  // The pieces alternate: first of one, first of the other, second of one, and so on. Joined in
  // the order of arrival, the marks would alternate too.
  stored.set('recordings/m/local', Buffer.concat(one.flatMap((part, index) => [part, other[index]!])));
  expect(await listen((await finishRecording({ files }, 'm'))!.name)).toEqual([
    [1, 40],
    [2, 40],
  ]);
});

it('keeps what was recorded when a file is uploaded afterwards', async () => {
  stored.set('recordings/m/local', await record(1, 0, 20));
  stored.set('recordings/m/upload', await record(2, 0, 20));
  expect(await listen((await finishRecording({ files }, 'm'))!.name)).toEqual([
    [1, 20],
    [2, 20],
  ]);
});

it('joins a recording whose times jump back', async () => {
  // In latin1 each byte is one character, so splitting and joining text gives back the same bytes.
  // In UTF-8 they would be changed.
  const clusters = readTalk('phone-screen.webm').toString('latin1').split(FIRST_SOUND).slice(0, 11);
  const [last] = clusters.slice(-1) as [string];
  // The last stretch is there three times in all, so the times jump back twice to where it began.
  const sent = [...clusters, last, last].join(FIRST_SOUND);
  stored.set('recordings/m/local', Buffer.from(sent, 'latin1'));
  expect((await finishRecording({ files }, 'm'))?.duration).toBeGreaterThan(55);
});

it('leaves out the time in which a sleeping computer recorded nothing', async () => {
  const awake = await record(1, 0, 20);
  // The first sound ends at 1.2 seconds and this one begins at 12, far beyond the longest pause of
  // one second. Both have the mark 1, so without the pause they are heard as one run of 40.
  const later = await record(1, 200, 220);
  stored.set('recordings/m/local', Buffer.concat([awake, later]));
  expect(await listen((await finishRecording({ files }, 'm'))!.name)).toEqual([[1, 40]]);

  // Of 240 packets, the 200 from 20 to 219 are missing, which leaves 40.
  const standsStill = (number: number) => number >= 20 && number < 220;
  stored.set('recordings/m/local', recordInBrowser(1, 240, standsStill));
  expect((await finishRecording({ files }, 'm'))?.duration).toBeCloseTo(40 * PACKET_SECONDS);
});

it('is no longer than the sound of an uploaded file, whatever that claims', async () => {
  const target = new BufferTarget();
  const output = new Output({ format: new Mp4OutputFormat(), target });
  const source = new EncodedAudioPacketSource('aac');
  output.addAudioTrack(source);
  await output.start();
  const config = { codec: 'mp4a.40.2', numberOfChannels: 2, sampleRate: 48_000 };
  const meta = { decoderConfig: { ...config, description: new Uint8Array([0x11, 0x90]) } };
  // The file claims 100 hours. Since no packet's claim of 3600 seconds is believed, each counts as
  // 1024 samples at 48,000 a second, about 0.021 seconds, and all of them as 2.13.
  for (let hour = 0; hour < 100; hour++) {
    await source.add(new EncodedPacket(new Uint8Array([0x21, hour]), 'key', hour * 3600, 3600), meta);
  }
  await output.finalize();
  stored.set('recordings/m/upload', Buffer.from(target.buffer!));
  const finished = await finishRecording({ files }, 'm');
  expect(finished).toMatchObject({
    contentType: 'audio/mp4',
    duration: expect.closeTo(100 * (1024 / 48_000)),
  });
});

it('is as long as the call that it holds, unless much of that was not recorded', async () => {
  stored.set('recordings/m/local', await record(1, 0, 20));
  // The sound lasts 1.2 seconds. The missing 1.8 are under the limit of 3, so a silent packet is
  // added that ends at exactly 3. With a call of 60 seconds 58.8 are missing, and nothing is
  // added.
  expect((await finishRecording({ files }, 'm', 3))?.duration).toBe(3);
  expect((await finishRecording({ files }, 'm', 60))?.duration).toBeCloseTo(20 * PACKET_SECONDS);
});

/** Sound file with a second of silence. */
function makeWave(): Buffer {
  const wave = Buffer.alloc(44 + 16_000);
  wave.write('RIFF', 0);
  // The size here leaves out the 8 bytes before it ends: 44 of the head and 16,000 of sound, less
  // 8.
  wave.writeUInt32LE(36 + 16_000, 4);
  wave.write('WAVEfmt ', 8);
  wave.writeUInt32LE(16, 16);
  wave.writeUInt16LE(1, 20);
  wave.writeUInt16LE(1, 22);
  // 8000 samples of two bytes make 16,000 bytes a second, which is why that many bytes of sound
  // last one second.
  wave.writeUInt32LE(8000, 24);
  wave.writeUInt32LE(16_000, 28);
  wave.writeUInt16LE(2, 32);
  wave.writeUInt16LE(16, 34);
  wave.write('data', 36);
  wave.writeUInt32LE(16_000, 40);
  return wave;
}

/** A broadcast's file, with a wrong byte in its middle. */
async function makeDamagedFile(): Promise<Buffer> {
  const target = new BufferTarget();
  const output = new Output({ format: new MpegTsOutputFormat(), target });
  const source = new EncodedAudioPacketSource('mp3');
  output.addAudioTrack(source);
  await output.start();
  const frame = Buffer.alloc(417);
  frame.writeUInt32BE(0xfffb9000);
  const meta = { decoderConfig: { codec: 'mp3', numberOfChannels: 2, sampleRate: 44_100 } };
  // 100 frames of 417 bytes are 41,700 bytes, so the byte at 18,800 that is overwritten below has
  // sound before and after it.
  for (let number = 0; number < 100; number++) {
    await source.add(new EncodedPacket(frame, 'key', number * 0.026, 0.026), meta);
  }
  await output.finalize();
  const file = Buffer.from(target.buffer!);
  // Each packet of 188 bytes begins with a mark.
  file[188 * 100] = 0;
  return file;
}

it('refuses an uploaded file that is no recording, and goes on without it', async () => {
  const upload = async (file: Buffer) => {
    stored.set('recordings/m/upload', file);
    await checkUpload({ files }, 'm');
  };
  // A good file must pass first, or a check that refuses everything would pass this test as well.
  await upload(makeWave());
  const noRecordings = [
    Buffer.from('no recording'),
    Buffer.alloc(0),
    makeWave().subarray(0, 44),
    await makeDamagedFile(),
  ];
  for (const file of noRecordings) {
    await expect(upload(file)).rejects.toThrow('recording_unreadable');
    // The refused file must be gone, since `finishRecording` would otherwise find it again.
    expect(stored.has('recordings/m/upload')).toBe(false);
  }
});

it('rewrites a video in the format in which all browsers show it', async () => {
  for (const [codec, contentType] of [
    ['vp8', 'video/webm'],
    ['vp9', 'video/mp4'],
  ] as const) {
    stored.set(`recordings/${codec}/upload`, await makeVideo(codec, 5, -0.007));
    expect(await finishRecording({ files }, codec)).toMatchObject({ contentType });
  }
});

it('plays a video after what was recorded before it', async () => {
  stored.set('recordings/m/local', await record(1, 0, 50));
  const video = readTalk('intake-call.mp4');
  stored.set('recordings/m/upload', video);
  const finished = await finishRecording({ files }, 'm');
  expect(finished).toMatchObject({
    contentType: 'video/mp4',
    name: expect.stringMatching(/\.mp4$/),
    others: [],
  });
  const open = (file: Buffer) => new Input({ formats: [MP4], source: new BufferSource(file) });
  const [before, joined] = [open(video), open(stored.get(finished!.name)!)];
  // The 50 packets before the video last 3 seconds, and everything in the video moves back by that
  // much.
  const length = 50 * PACKET_SECONDS;
  expect(await joined.computeDuration()).toBeCloseTo(length + (await before.computeDuration()), 1);
  const picturesOf = async (input: Input) => new EncodedPacketSink((await input.getPrimaryVideoTrack())!);
  // The picture shown at second 1 of the video must be found at second 4 of the joined file with
  // the same bytes, which shows that it was moved and not encoded anew.
  const second = await (await picturesOf(before)).getPacket(1);
  expect((await (await picturesOf(joined)).getPacket(length + 1))?.data).toEqual(second?.data);
  // Its first picture is there from the beginning.
  expect(await (await joined.getPrimaryVideoTrack())!.getFirstTimestamp()).toBe(0);
});

it('gives sounds one form, so that all of them stand in the one recording', async () => {
  stored.set('recordings/m/upload', makeWave());
  // The sounds are stored out of order, and sorted as text `10-c` would come before `2-b`. The
  // first two runs heard below show that the numbers decide.
  stored.set('recordings/m/sounds/2-b', await record(2, 0, 20));
  stored.set('recordings/m/sounds/10-c', readFileSync('tests/recorded-in-safari.mp4'));
  stored.set('recordings/m/sounds/1-a', await record(1, 0, 20));
  const finished = await finishRecording({ files }, 'm');
  expect(finished).toMatchObject({ contentType: 'audio/webm', others: [] });
  // 2.4 seconds of marked packets, 2 for the Safari file and 1 for the wave make 5.4, and half a
  // second more or less is allowed.
  expect(finished?.duration).toBeCloseTo(40 * PACKET_SECONDS + 2 + 1, 0);
  expect((await listen(finished!.name)).slice(0, 2)).toEqual([
    [1, 20],
    [2, 20],
  ]);
});

it('makes a recording of what was recorded beside an uploaded file that is none', async () => {
  vi.spyOn(console, 'error').mockReturnValue();
  stored.set('recordings/m/upload', Buffer.from('no recording'));
  await expect(finishRecording({ files }, 'm')).rejects.toThrow('no recording');
  // The unreadable upload is still stored, since `finishRecording` removes nothing. Now there is
  // something else to fall back on.
  stored.set('recordings/m/local', await record(1, 0, 20));
  expect(await listen((await finishRecording({ files }, 'm'))!.name)).toEqual([[1, 20]]);
});
