/** A part of a recording, in whole seconds. */
export interface Stretch {
  start: number;
  end: number;
}

/**
 * Seconds from "minutes:seconds" or, as in the transcript, "hours:minutes:seconds"; letters after the digits are ignored.
 * Undefined for anything else.
 */
export function parseTime(text: string): number | undefined {
  const parts = text.split(':').map((part) => Number.parseInt(part, 10));
  const isTime =
    (parts.length === 2 || parts.length === 3) &&
    parts.every((part, index) => part >= 0 && (index === 0 || part < 60));
  return isTime ? parts.reduce((sum, part) => sum * 60 + part, 0) : undefined;
}

/** Moves one end of a stretch. It stays on its side of the other end, and within the recording. */
export function moveEnd(stretch: Stretch, side: keyof Stretch, to: number, length: number): Stretch {
  return side === 'start'
    ? { ...stretch, start: Math.max(Math.min(to, stretch.end - 1), 0) }
    : { ...stretch, end: Math.max(Math.min(to, length), stretch.start + 1) };
}
