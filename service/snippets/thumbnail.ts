import { execFile } from 'node:child_process';
import type { RecordingSnippet } from '../../src/meetings/meeting.ts';

/**
 * Frame of a video's beginning as a JPEG; undefined where this computer has no ffmpeg. The very first one may be of what
 * came before a snippet.
 */
export function readFrame(file: string): Promise<Buffer | undefined> {
  const order = [
    '-v',
    'error',
    '-ss',
    '0.1',
    '-i',
    file,
    '-frames:v',
    '1',
    '-vf',
    'scale=640:-2',
    '-f',
    'mjpeg',
    'pipe:1',
  ];
  const limits = { encoding: 'buffer', maxBuffer: 5_000_000, timeout: 20_000 } as const;
  return new Promise((resolve) => {
    execFile('ffmpeg', order, limits, (error, frame) => resolve(error ? undefined : frame));
  });
}

/** Bars that look like a sound wave, always the same for a snippet. */
function drawBars(id: string): string {
  return Array.from({ length: 32 }, (_, index) => {
    const height = 24 + ((id.charCodeAt(index % id.length) * (index + 7)) % 110);
    return `<rect x="${64 + index * 16}" y="${180 - height / 2}" width="8" height="${height}" rx="4"/>`;
  }).join('');
}

/** Card (SVG) for snippets without a picture. */
export function drawCard({ $id }: Pick<RecordingSnippet, '$id'>): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 360" width="640" height="360">
<defs><linearGradient id="a" x2="1" y2="1"><stop stop-color="#262E3D"/><stop offset="1" stop-color="#555B66"/></linearGradient></defs>
<rect width="640" height="360" fill="url(#a)"/><g fill="#fff" fill-opacity=".28">${drawBars($id)}</g></svg>`;
}
