import { execFileSync } from 'node:child_process';
import { SAMPLE_RATE } from '../decode-sound.ts';

// Needs an ffmpeg, such as Debian's.

export const ffmpeg = (options: string[], input?: Uint8Array): Buffer =>
  execFileSync('ffmpeg', ['-loglevel', 'error', '-y', ...options], { input, maxBuffer: 2 ** 28 });

/** A way to record a voice, as ffmpeg's filter, and the format in which the recording is kept. */
export type Way = [filter: string, ...format: string[]];

/**
 * A room whose echo dies away within some seconds. The noise in it is an eighth as loud as the echo begins, and another
 * `seed` gives another echo.
 */
export const room = (seconds: number, loudness: number, seed = 0): string =>
  `[0]anull[sound];aevalsrc='if(eq(n,0),1+0*st(0,${seed}),gt(t,0.004)*${loudness}*(2*random(0)-1)*exp(-7*t/${seconds}))':s=${SAMPLE_RATE}:d=${seconds}[room];[sound][room]afir=gtype=none:irgain=1,aeval='val(0)+${loudness / 8}*(2*random(1)-1)'`;

/** The tones that a telephone carries. */
export const TELEPHONE = 'highpass=f=300,highpass=f=300,lowpass=f=3400,lowpass=f=3400';

/** What the models hear of a file's voice if it is recorded in some way. */
export function record(file: string, [filter, ...format]: Way): Float32Array {
  const recorded = ffmpeg(['-i', file, '-filter_complex', filter, ...format, '-f', 'wav', '-']);
  const form = ['-f', 's16le', '-ar', String(SAMPLE_RATE), '-ac', '1'];
  const samples = new Int16Array(Uint8Array.from(ffmpeg(['-i', '-', ...form, '-'], recorded)).buffer);
  return Float32Array.from(samples, (sample) => sample / 32_768);
}
