/** A part of a recording, in whole seconds. */
export interface Stretch {
  start: number;
  end: number;
}

/** Reads "minutes:seconds"; undefined for anything else. */
export function parseTime(text: string): number | undefined {
  const [, minutes, seconds] = /^\s*(\d+)\s*:\s*(\d+)\s*$/.exec(text) ?? [];
  return minutes && seconds && Number(seconds) < 60 ? Number(minutes) * 60 + Number(seconds) : undefined;
}

/** The stretch with one of its ends moved, which stays on its side of the other and within the recording. */
export function moveEnd(stretch: Stretch, side: keyof Stretch, to: number, length: number): Stretch {
  return side === 'start'
    ? { ...stretch, start: Math.max(Math.min(to, stretch.end - 1), 0) }
    : { ...stretch, end: Math.max(Math.min(to, length), stretch.start + 1) };
}
