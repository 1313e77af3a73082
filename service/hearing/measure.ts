import { formatTime } from '../../src/ui/dates.ts';
import { NOTHING_HEARD } from '../transcripts/hear-recording.ts';
import { listen } from './listen.ts';
import { openRecording } from './open-recording.ts';

// Prints what Noterra hears in a recording, and how many times faster than it was spoken:
//   npx node service/hearing/measure.ts service/recordings/sample-talks/phone-screen.webm
const recording = await openRecording(process.argv[2] ?? 'service/recordings/sample-talks/phone-screen.webm');
const started = performance.now();
const { lines } = await listen(recording, NOTHING_HEARD, () => {});
const seconds = (performance.now() - started) / 1000;
for (const { start, text, who = '' } of lines) console.log(formatTime(start / 1000), who, text);
const { duration } = recording;
console.log(
  `\n${formatTime(duration)} of sound in ${formatTime(seconds)}: ${(duration / seconds).toFixed(1)} times as fast`,
);
process.exit();
