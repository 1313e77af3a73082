import { ModelFailure } from '../models/model-server.ts';
import type { Cut } from '../recordings/cut-recording.ts';
import { type Heard, type HeardLine, leaveOut, toSegment } from '../transcripts/hear-recording.ts';
import { isHeard, notice, REFUSED_TRANSCRIPT, wasSaid } from '../transcripts/notices.ts';
import { hearPiece, PieceFailure, prepareEars } from './ears.ts';
import type { HeardSound, KnownVoices, Progress } from './hear-sound.ts';
import { knownVoices, settleSpeakers, type Talk, voicesIn } from './settle-speakers.ts';

/** Seconds of a piece. Other recordings wait for one, and its sound takes memory. */
export const PIECE = 60;

/** Shortest rest, in seconds, that is a piece of its own. */
const SHORTEST_REST = 15;

const UNCLEAR =
  'This recording has no transcript: nobody speaks English in it, or not clearly enough. For other languages, Noterra needs a server that recognises speech.';

/** New sound, in seconds, for which it is worth to hear a recording that still grows. */
const LEAST_NEW = 15;

export interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Whether more is being recorded. */
  isGrowing?: boolean;
  /** Terms that may be said in it, as the team spells them. */
  terms?: string[];
  /** Ends the waiting for a turn, once somebody else goes on or nobody waits any more. */
  signal?: AbortSignal;
  /** Sound between two seconds; undefined when there is none. */
  cut(
    from: number,
    to: number,
  ): Promise<(Pick<Cut, 'timeOf' | 'hasSides' | 'to'> & { bytes: Uint8Array }) | undefined>;
}

const toLines = ({ lines }: HeardSound, from: number, timeOf: Cut['timeOf']): HeardLine[] =>
  lines.map(({ start, end, text, isUnclear, who }) => ({
    ...toSegment(from, { start: timeOf(start), end: timeOf(end), text, isUnclear }),
    who,
  }));

/** What was heard of a piece, in times of the whole recording. */
type Part = Pick<Heard, 'lines' | 'isUnclear' | 'isPhoneCall' | 'until'> & Required<Pick<Heard, 'turns'>>;

/** Stretch of a recording that is heard at once. */
interface Stretch {
  from: number;
  /** Its end at most: what it would break off is left for the one after it. */
  end: number;
  /** Whether it is all that there is to hear now. */
  isRest: boolean;
}

async function hearStretch(
  { isGrowing, terms, signal, cut }: Recording,
  { from, end, isRest }: Stretch,
  { foundEnd, shareVoices }: Progress,
): Promise<Part> {
  const sound = await cut(from, end);
  if (!sound) return { lines: [], turns: [], until: end };
  const { bytes: file, timeOf, hasSides, to } = sound;
  // Another kind of sound follows none that was broken off.
  const isLast = (isRest && !isGrowing) || to < end;
  const endAt = (second: number) => (isLast || !second ? to : Math.min(to, from + timeOf(second)));
  const isOpen = isRest && isGrowing && !isLast;
  const piece = await hearPiece(
    { file, isLast, isGrowing: isOpen, hasSides, terms },
    {
      isLive: isGrowing,
      isPatient: !isRest && !isGrowing,
      signal,
      // Nothing follows yet.
      foundEnd: (second) => isOpen || foundEnd(endAt(second)),
      shareVoices,
    },
  );
  const toMilliseconds = (second: number) => Math.round((from + timeOf(second)) * 1000);
  const turns = piece.turns.map(({ start, end, ...turn }) => ({
    ...turn,
    start: toMilliseconds(start),
    end: toMilliseconds(end),
  }));
  const { isUnclear, isPhoneCall } = piece;
  return { lines: toLines(piece, from, timeOf), turns, isUnclear, isPhoneCall, until: endAt(piece.until) };
}

const addPart = (heard: Heard, { lines, turns, isUnclear, isPhoneCall, until }: Part): Heard => ({
  ...heard,
  lines: [...heard.lines, ...lines],
  turns: [...(heard.turns ?? []), ...turns],
  isUnclear: heard.isUnclear || isUnclear,
  isPhoneCall: heard.isPhoneCall || isPhoneCall,
  failures: 0,
  until,
});

/** Failures at a piece after which it is left out. The computer may lack memory for a while, so they are counted over time. */
const MOST_FAILURES = 5;

/** Stretch that is being heard. */
interface Begun extends Stretch {
  part: Promise<Part>;
  /** Voices that were heard up to its end. */
  voices: Promise<KnownVoices>;
  /** The one after it, which is begun once this one's end is known. */
  next?: Begun;
}

/**
 * Hears a recording with the model that comes with Noterra, and goes on where it was left. Its pieces are heard at the same
 * time, as many as the computer has room for. One that grows is heard up to a pause near its end. `keep` gets what was heard
 * up to the end of each piece. A damaged piece is left out.
 */
export async function hearNew(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Heard> {
  const { duration, isGrowing = false } = recording;
  const givenUp = new AbortController();
  const signal = AbortSignal.any([givenUp.signal, ...(recording.signal ? [recording.signal] : [])]);
  let current = heard;
  const isEnough = (until: number) => until + (isGrowing ? LEAST_NEW : 0) < duration;
  const begin = (from: number, before: Promise<KnownVoices>): Begun => {
    const isRest = from + PIECE + SHORTEST_REST > duration;
    const stretch = { from, end: isRest ? duration : from + PIECE, isRest };
    const own = Promise.withResolvers<KnownVoices>();
    const voices = Promise.all([before, own.promise]).then((all) => ({
      near: all.flatMap(({ near }) => near),
      guests: all.flatMap(({ guests }) => guests),
    }));
    const part = hearStretch({ ...recording, signal }, stretch, {
      foundEnd: (end) => {
        if (isEnough(end)) begun.next ??= begin(end, voices);
      },
      shareVoices: async (shared) => {
        own.resolve(shared);
        return knownVoices(await before);
      },
    });
    // Where it fails, others go on without its voices, and maybe nobody waits for it any more.
    void part.catch(() => {}).then(() => own.resolve({ near: [], guests: [] }));
    const begun: Begun = { ...stretch, part, voices };
    return begun;
  };
  if (!isGrowing) prepareEars(Math.ceil((duration - heard.until) / PIECE));
  try {
    let begun = { voices: Promise.resolve(voicesIn(heard)) } as Pick<Begun, 'voices' | 'next'>;
    while (isEnough(current.until)) {
      const next: Begun = begun.next ?? begin(current.until, begun.voices);
      const { from, end, part } = next;
      begun = next;
      try {
        current = addPart(current, await part);
      } catch (error) {
        if (!(error instanceof ModelFailure)) throw error;
        const { failures = 0 } = current;
        const isCounted = error instanceof PieceFailure && !isGrowing;
        if (isCounted) await keep({ ...current, failures: failures + 1 });
        const isTriedAgain = isCounted ? failures + 1 < MOST_FAILURES : error.isPassing;
        if (isTriedAgain) throw error;
        current = leaveOut(current, from, next.next?.from ?? end);
      }
      await keep(current);
    }
    return current;
  } finally {
    givenUp.abort();
  }
}

/** Hears all that is left of a recording, and settles who speaks. Where nothing was understood, a notice says why. */
export async function listen(
  recording: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
): Promise<Talk> {
  const whole = await hearNew(recording, heard, keep);
  const { isUnclear } = whole;
  const lines = whole.lines.filter(isHeard);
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
          { file: sound.bytes, isLast: true, hasSides: sound.hasSides, terms: recording.terms, ...shared },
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
