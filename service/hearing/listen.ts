import type { Cut } from '../recordings/cut-recording.ts';
import { type Heard, type HeardLine, leaveOut, toSegment } from '../writing/hear-recording.ts';
import { ModelFailure } from '../writing/model-server.ts';
import { notice, REFUSED_TRANSCRIPT, wasSaid } from '../writing/notices.ts';
import { hearPiece, PieceFailure } from './ears.ts';
import type { HeardSound } from './hear-sound.ts';
import { knownVoices, settleSpeakers, type Talk } from './settle-speakers.ts';

/** Seconds of a piece. Other recordings wait for one, and its sound takes memory. */
const PIECE = 60;

/** Shortest rest, in seconds, that is a piece of its own. */
const SHORTEST_REST = 15;

const UNCLEAR =
  'This recording has no transcript: nobody speaks English in it, or not clearly enough. For other languages, Noterra needs a server that recognises speech.';

/**
 * New sound, in seconds, for which it is worth to hear a recording that still grows. The first piece is longer, since later
 * voices are told apart by those in it.
 */
const [LEAST_NEW, LEAST_FIRST] = [15, 60];

interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Whether more is being recorded. */
  isGrowing?: boolean;
  /** Ends the waiting for a turn, once somebody else goes on or nobody waits any more. */
  signal?: AbortSignal;
  /** Sound between two seconds; undefined when there is none. */
  cut(
    from: number,
    to: number,
  ): Promise<(Pick<Cut, 'timeOf' | 'hasSides' | 'to'> & { bytes: Uint8Array }) | undefined>;
}

const toLines = ({ lines }: HeardSound, from: number, timeOf: Cut['timeOf']): HeardLine[] =>
  lines.map(({ start, end, text, who }) => ({
    ...toSegment(from, { start: timeOf(start), end: timeOf(end), text }),
    who,
  }));

/** Hears the next piece, up to the second `end` at most. With `isRest`, it is all that there is to hear now. */
async function hearNext(
  { isGrowing, signal, cut }: Recording,
  heard: Heard,
  end: number,
  isRest: boolean,
): Promise<Heard> {
  const from = heard.until;
  const sound = await cut(from, end);
  if (!sound) return { ...heard, until: end };
  const { bytes: file, timeOf, hasSides, to } = sound;
  // Another kind of sound follows none that was broken off.
  const isLast = (isRest && !isGrowing) || to < end;
  const piece = await hearPiece(
    { file, isLast, hasSides, known: knownVoices(heard), knownGuests: knownVoices(heard, true) },
    { isPatient: !isRest && !isGrowing, signal },
  );
  const toMilliseconds = (second: number) => Math.round((from + timeOf(second)) * 1000);
  const turns = piece.turns.map(({ start, end, ...turn }) => ({
    ...turn,
    start: toMilliseconds(start),
    end: toMilliseconds(end),
  }));
  return {
    ...heard,
    lines: [...heard.lines, ...toLines(piece, from, timeOf)],
    turns: [...(heard.turns ?? []), ...turns],
    isUnclear: heard.isUnclear || piece.isUnclear,
    isPhoneCall: heard.isPhoneCall || piece.isPhoneCall,
    failures: 0,
    until: isLast || !piece.until ? to : Math.min(to, from + timeOf(piece.until)),
  };
}

/** Failures at a piece after which it is left out. The computer may lack memory for a while, so they are counted over time. */
const MOST_FAILURES = 5;

/**
 * Hears a recording with the model that comes with Noterra, piece by piece, and goes on where it was left. One that grows is
 * heard up to a pause near its end. `keep` gets what was heard after each piece. A damaged piece is left out.
 */
export async function hearNew(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
  const { duration, isGrowing = false } = recording;
  let current = heard;
  const isEnough = ({ until }: Heard) =>
    isGrowing ? until + (until > 0 ? LEAST_NEW : LEAST_FIRST) < duration : until < duration;
  while (isEnough(current)) {
    const { until, failures = 0 } = current;
    const isRest = until + PIECE + SHORTEST_REST > duration;
    const end = isRest ? duration : until + PIECE;
    try {
      current = await hearNext(recording, current, end, isRest);
    } catch (error) {
      if (!(error instanceof ModelFailure)) throw error;
      const isCounted = error instanceof PieceFailure && !isGrowing;
      if (isCounted) await keep({ ...current, failures: failures + 1 });
      if (isCounted ? failures + 1 < MOST_FAILURES : error.isPassing) throw error;
      current = leaveOut(current, until, end);
    }
    await keep(current);
  }
  return current;
}

/** Hears all that is left of a recording, and settles who speaks. Where nothing was understood, a notice says why. */
export async function listen(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Talk> {
  const whole = await hearNew(recording, heard, keep);
  const { lines, isUnclear } = whole;
  if (!lines.some(wasSaid)) {
    const isSilent = lines.length === 0 && !isUnclear;
    const reason = lines.length > 0 ? REFUSED_TRANSCRIPT : UNCLEAR;
    return { lines: isSilent ? [] : [notice(reason, 0, recording.duration)], voices: new Map() };
  }
  // Where nothing was left to hear, a turn of its own lasts as long as this takes, or it would begin anew for ever.
  const signal = heard.until < recording.duration ? recording.signal : undefined;
  return settleSpeakers(whole, async ({ from, to, ...shared }) => {
    try {
      const sound = await recording.cut(from, to);
      const piece =
        sound &&
        (await hearPiece(
          { file: sound.bytes, isLast: true, hasSides: sound.hasSides, ...shared },
          { signal },
        ));
      return piece && toLines(piece, from, sound.timeOf);
    } catch (error) {
      // The turn stays as it was heard the first time.
      if (error instanceof PieceFailure || (error instanceof ModelFailure && !error.isPassing))
        return undefined;
      throw error;
    }
  });
}
