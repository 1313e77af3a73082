/** A part of a recording, in whole seconds. */
export interface Stretch {
  start: number;
  end: number;
}

/** Seconds from "minutes:seconds"; letters after the digits are ignored. Undefined for anything else. */
export function parseTime(text: string): number | undefined {
  const parts = text.split(':').map((part) => Number.parseInt(part, 10));
  const [minutes = Number.NaN, seconds = Number.NaN] = parts;
  const isTime = parts.length === 2 && minutes >= 0 && seconds >= 0 && seconds < 60;
  return isTime ? minutes * 60 + seconds : undefined;
}

/** Moves one end of a stretch. It stays on its side of the other end, and within the recording. */
export function moveEnd(stretch: Stretch, side: keyof Stretch, to: number, length: number): Stretch {
  return side === 'start'
    ? { ...stretch, start: Math.max(Math.min(to, stretch.end - 1), 0) }
    : { ...stretch, end: Math.max(Math.min(to, length), stretch.start + 1) };
}
