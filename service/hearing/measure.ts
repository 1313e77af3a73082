import { readFileSync } from 'node:fs';
import { BufferTarget } from 'mediabunny';
import { formatTime } from '../../src/ui/dates.ts';
import { cutRecording, DECODED } from '../recordings/cut-recording.ts';
import { openFile } from '../recordings/join-files.ts';
import { NOTHING_HEARD } from '../writing/hear-recording.ts';
import { listen } from './listen.ts';

// Prints what Noterra hears in a recording, and how many times faster than it was spoken:
//   npx node service/hearing/measure.ts service/recordings/sample-talks/phone-screen.webm
const file = readFileSync(process.argv[2] ?? 'service/recordings/sample-talks/phone-screen.webm');
const files = {
  size: async () => file.length,
  readPart: async (_: string, start: number, end: number) => file.subarray(start, end),
};
const cut = async (from: number, to: number) => {
  const target = new BufferTarget();
  const piece = await cutRecording(files, '', { from, to }, () => target, DECODED);
  return piece && { ...piece, bytes: new Uint8Array(target.buffer!) };
};
const duration = await openFile(file).computeDuration();
const started = performance.now();
const { lines } = await listen({ duration, cut }, NOTHING_HEARD, () => {});
const seconds = (performance.now() - started) / 1000;
for (const { start, text, who = '' } of lines) console.log(formatTime(start / 1000), who, text);
console.log(
  `\n${formatTime(duration)} of sound in ${formatTime(seconds)}: ${(duration / seconds).toFixed(1)} times as fast`,
);
process.exit();
