// Makes the sample recordings and their transcripts from the dialogues beside this file; see README.md.
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { chromium } from '@playwright/test';
import { findBrowser } from '../../../scripts/browser.ts';
import type { TranscriptSegment } from '../../../src/meetings/meeting-details.ts';

const SAMPLE_RATE = 16_000;
const VOICES: Record<string, string> = {
  'Olivia Hart': 'slt',
  'Daniel Brooks': 'rms',
  'Marcus Bell': 'rms',
  'Ewan Fraser': 'awb',
  'Ravi Menon': 'awb',
};
const PAUSE_MS = { sameSpeaker: 260, nextSpeaker: 520 };

const here = import.meta.dirname;
const workplace = mkdtempSync(path.join(tmpdir(), 'talks-'));

function ffmpeg(...options: string[]): Buffer {
  return execFileSync('ffmpeg', ['-hide_banner', '-loglevel', 'error', '-y', ...options], {
    maxBuffer: 2 ** 28,
  });
}

/** One spoken line as raw samples, without silence around it. */
function speak(text: string, voice: string): Buffer {
  const file = path.join(workplace, 'line.txt');
  writeFileSync(file, text);
  const trim = 'silenceremove=start_periods=1:start_threshold=-45dB,areverse';
  return ffmpeg(
    ...['-f', 'lavfi', '-i', `flite=textfile=${file}:voice=${voice}`],
    ...[
      '-af',
      `${trim},${trim},loudnorm=I=-18:TP=-2`,
      '-ar',
      String(SAMPLE_RATE),
      '-ac',
      '1',
      '-f',
      's16le',
      '-',
    ],
  );
}

const toMs = (bytes: number) => Math.round((bytes / 2 / SAMPLE_RATE) * 1000);
const silence = (ms: number) => Buffer.alloc(Math.round((ms / 1000) * SAMPLE_RATE) * 2);

function makeTalk(name: string): { sound: string; transcript: TranscriptSegment[] } {
  const parts: Uint8Array[] = [silence(400)];
  const transcript: TranscriptSegment[] = [];
  let length = parts[0]?.length ?? 0;
  const lines = readFileSync(path.join(here, `${name}.txt`), 'utf8')
    .trim()
    .split('\n');
  for (const line of lines) {
    const [speaker = '', text = ''] = line.split(/: (.*)/);
    const voice = VOICES[speaker];
    if (!voice) throw new Error(`No voice for "${speaker}"`);
    const last = transcript.at(-1);
    if (last) {
      const pause = silence(last.speaker === speaker ? PAUSE_MS.sameSpeaker : PAUSE_MS.nextSpeaker);
      parts.push(pause);
      length += pause.length;
    }
    const spoken = speak(text, voice);
    transcript.push({ speaker, text, start: toMs(length), end: toMs(length + spoken.length) });
    parts.push(spoken);
    length += spoken.length;
  }
  const sound = path.join(workplace, `${name}.pcm`);
  writeFileSync(sound, Buffer.concat([...parts, silence(600)]));
  writeFileSync(path.join(here, `${name}.json`), `${JSON.stringify(transcript, null, 2)}\n`);
  return { sound, transcript };
}

const rawSound = (file: string) => ['-f', 's16le', '-ar', String(SAMPLE_RATE), '-ac', '1', '-i', file];
const opus = ['-c:a', 'libopus', '-b:a', '20k', '-application', 'voip'];

function report(file: string): void {
  console.log(`${path.basename(file)}: ${Math.round(statSync(file).size / 1000)} kB`);
}

function makeSound(name: string): void {
  const { sound } = makeTalk(name);
  const file = path.join(here, `${name}.webm`);
  ffmpeg(...rawSound(sound), ...opus, file);
  report(file);
}

/** The picture of a video call: one tile for each person, the speaker's framed. */
function callPicture(people: string[], speaker: string): string {
  const tiles = people.map((person) => {
    const initials = person.replace(/(\w)\w*\s*/g, '$1');
    return `<div class="tile ${person === speaker ? 'speaks' : ''}"><b>${initials}</b><span>${person}</span></div>`;
  });
  return `<style>
    body { margin: 0; height: 100vh; display: flex; gap: 12px; padding: 12px; box-sizing: border-box;
      background: #16181d; font: 15px sans-serif; color: #f3f1ec }
    .tile { flex: 1; position: relative; display: grid; place-items: center; border-radius: 12px;
      background: #2a2f3a; border: 3px solid transparent }
    .speaks { border-color: #7fd1ae }
    b { width: 84px; height: 84px; display: grid; place-items: center; border-radius: 50%; font-size: 30px;
      background: #4a5568 }
    span { position: absolute; left: 12px; bottom: 10px }
  </style>${tiles.join('')}`;
}

async function makeVideo(name: string): Promise<void> {
  const { sound, transcript } = makeTalk(name);
  const people = [...new Set(transcript.map((segment) => segment.speaker))];
  const browser = await chromium.launch({ executablePath: findBrowser() });
  const page = await browser.newPage({ viewport: { width: 854, height: 480 } });
  for (const [index, person] of people.entries()) {
    await page.setContent(callPicture(people, person));
    await page.screenshot({ path: path.join(workplace, `${index}.png`) });
  }
  await browser.close();
  const pictures = transcript.map((segment, index) => {
    const until = transcript[index + 1]?.start ?? segment.end + 600;
    const from = index === 0 ? 0 : segment.start;
    return `file '${people.indexOf(segment.speaker)}.png'\nduration ${(until - from) / 1000}`;
  });
  const list = path.join(workplace, 'pictures.txt');
  writeFileSync(list, pictures.join('\n'));
  const file = path.join(here, `${name}.mp4`);
  const vp9 = ['-c:v', 'libvpx-vp9', '-crf', '40', '-b:v', '0', '-r', '5', '-g', '25', '-pix_fmt', 'yuv420p'];
  ffmpeg(
    '-f',
    'concat',
    '-i',
    list,
    ...rawSound(sound),
    ...vp9,
    ...opus,
    ...['-t', String(((transcript.at(-1)?.end ?? 0) + 600) / 1000)],
    '-movflags',
    '+faststart',
    file,
  );
  report(file);
}

makeSound('phone-screen');
makeSound('voicemail');
await makeVideo('intake-call');
rmSync(workplace, { recursive: true });
