import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { SAMPLE_RATE } from '../decode-sound.ts';
import { describeVoices } from '../find-speakers.ts';
import { findSpeech } from '../find-speech.ts';
import { addVoice, lengthOf, likenessOf, meanVoice, unit, type Voice } from '../voices.ts';
import { ffmpeg, record, room, TELEPHONE, type Way } from './record.ts';

// Learns how microphones, rooms and telephones change a voice: `npx node service/hearing/voice-matrix/learn-recordings.ts`.
// It needs an ffmpeg that can speak, as Debian's does.

/** Directions that are kept. More of them tell people apart worse. */
const KEPT = 4;

const WORDS = [
  'We moved the whole team to the new office in March, and the rent is half of what it was.',
  'She runs a shop with eleven people, and on Saturdays her brother helps out at the till.',
  'Nobody told me that the train was cancelled, so I walked home along the old canal.',
  'If you send me the figures by noon, I can look at them before the board meets.',
].join(' ');

/** Voices of the computer, and how much higher each one's tones are made for further people. */
const PEOPLE = ['awb', 'kal16', 'rms', 'slt'].flatMap((voice) =>
  [0.88, 1, 1.15].map((height) => ({ voice, height })),
);

const WAYS: Way[] = [
  ['anull'],
  [TELEPHONE, '-ar', '8000', '-c:a', 'pcm_alaw'],
  [TELEPHONE, '-ar', '8000', '-c:a', 'libgsm_ms'],
  [room(0.3, 0.035)],
  [room(0.6, 0.05)],
  [`${room(0.3, 0.035)},highpass=f=180,equalizer=f=2500:t=q:w=1:g=7,lowpass=f=6500`],
  ['bass=g=6:f=200,treble=g=-5:f=4000'],
];

const workplace = mkdtempSync(path.join(tmpdir(), 'voices-'));
const inWorkplace = (name: string) => path.join(workplace, name);

async function hear(file: string, way: Way): Promise<Voice> {
  const sound = record(file, way);
  const pieces = await describeVoices(sound, await findSpeech(sound));
  return meanVoice(
    pieces.map(({ voice }) => voice),
    pieces.map(lengthOf),
  );
}

/** How far each way takes each voice from its middle. */
const changes: Voice[] = [];
writeFileSync(inWorkplace('words.txt'), WORDS);
for (const { voice, height } of PEOPLE) {
  const higher = `aresample=${SAMPLE_RATE},asetrate=${SAMPLE_RATE * height},aresample=${SAMPLE_RATE},atempo=${1 / height}`;
  const spoken = `flite=textfile=${inWorkplace('words.txt')}:voice=${voice},${higher}`;
  ffmpeg(['-f', 'lavfi', '-i', spoken, inWorkplace('spoken.wav')]);
  const versions: Voice[] = [];
  for (const way of WAYS) versions.push(await hear(inWorkplace('spoken.wav'), way));
  const middle = meanVoice(versions);
  changes.push(...versions.map((version) => version.map((number, index) => number - middle[index]!)));
  console.log(`Heard ${voice} at ${height}`);
}
rmSync(workplace, { recursive: true });

/** The direction in which the changes go most: each turn leads nearer to it. */
function findDirection(): Voice {
  let direction = unit(new Float32Array(changes[0]!.length).fill(1));
  for (let turn = 0; turn < 500; turn++) {
    const next = new Float32Array(direction.length);
    for (const change of changes) addVoice(next, change, likenessOf(change, direction));
    direction = unit(next);
  }
  return direction;
}

const directions: Voice[] = [];
while (directions.length < KEPT) {
  const direction = findDirection();
  directions.push(direction);
  for (const change of changes) addVoice(change, direction, -likenessOf(change, direction));
}
const numbers = new Float16Array(directions.flatMap((direction) => [...direction]));
writeFileSync(new URL('./recordings.bin', import.meta.url), new Uint8Array(numbers.buffer));
process.exit();
