import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { ModelFailure, type Models, requestModel } from '../models/model-server.ts';
import { fileEnding } from '../server/files.ts';
import { BUILT_IN } from '../server/settings.ts';
import { notice, PART_REFUSED, wasSaid } from './notices.ts';

/** Piece of sound as a file. */
interface Sound {
  bytes: Uint8Array<ArrayBuffer>;
  contentType: string;
}

interface Recording {
  /** Length in seconds. */
  duration: number;
  /** Sound between two seconds; undefined when there is none. */
  cut(from: number, to: number): Promise<Sound | undefined>;
}

/** Hints that make a transcript better. Some servers refuse them. */
export interface Hints {
  /** Language of the talk, as two letters. */
  language?: string;
  /** Words that may be said in the talk, with their spelling. */
  prompt?: string;
}

type HintName = keyof Hints;

/**
 * Who says a line, as far as the sound tells: a side of a call with one voice, or one of several voices that were recorded
 * together, counted from 1.
 */
export type Who = 'member' | 'guest' | number;

/** Line as it was heard, before whoever says it has a name. */
export interface HeardLine extends TranscriptSegment {
  who?: Who;
  /** Whether the model itself isn't sure that anybody spoke. */
  isDoubted?: boolean;
}

/** What was said without another person in between, in milliseconds of the recording. */
interface HeardTurn {
  start: number;
  end: number;
  /** The voices in it, as the ears have packed them. */
  voices: string;
  /** Whether the microphone is one side of a call. */
  isSide?: boolean;
  /** Whether it was said at the other end of a call, or in what the computer played. */
  isGuest?: boolean;
}

/** Transcript of a recording as far as it was heard. */
export interface Heard {
  lines: HeardLine[];
  /** Second up to which the recording was heard. */
  until: number;
  /** Model tells no times within a piece, so that each piece has one line. */
  isTimeless: boolean;
  /** Hints that the server has refused. */
  refused?: HintName[];
  /** Turns by whose voices the built-in model tells apart who speaks. */
  turns?: HeardTurn[];
  /** Number of times that the next piece has failed for another reason than its sound. */
  failures?: number;
  /** Whether somebody spoke whose words the built-in model can't make out. */
  isUnclear?: boolean;
  /** Whether it is known as a phone call, whose microphone is the member's even if nobody answers. */
  isPhoneCall?: boolean;
}

export const NOTHING_HEARD: Heard = { lines: [], until: 0, isTimeless: false };

/** Lengths of a piece in seconds. Without times it gets one line, so it is shorter. */
const [LONGEST_PIECE, TIMELESS_PIECE] = [300, 60];

/** Limit for a piece, since servers take 25 MB in a request. */
const MOST_BYTES = 24_000_000;

/** Seconds that pieces without times share, so that a word that was cut is whole in one of them. */
const OVERLAP = 4;

/** Line of a piece, in seconds from the piece's beginning. */
interface Line {
  start: number;
  end: number;
  text: string;
  /** Whether the words are guessed. */
  isUnclear?: boolean;
  isDoubted?: boolean;
}

/** Mean certainty of a line below which such models take their own words for a failure. */
const FAILED = -1;

/**
 * Chances that nobody speaks: above the first, a model has invented a line, above the second, it has where it isn't sure of the
 * words either, and above the third, it may have.
 */
const [SILENCE, LIKELY_SILENCE, DOUBT] = [0.8, 0.6, 0.3];

const linesOf = (segments: unknown): Line[] | undefined =>
  Array.isArray(segments)
    ? segments
        .filter((segment) => segment !== null && typeof segment === 'object')
        .map(({ start, end, text, avg_logprob: certainty, no_speech_prob: silence }) => ({
          start: Number(start),
          end: Number(end),
          text: String(text).trim(),
          isUnclear: typeof certainty === 'number' && certainty < FAILED,
          silence: typeof silence === 'number' ? silence : undefined,
        }))
        .filter(({ start, end, text }) => Number.isFinite(start) && Number.isFinite(end) && text)
        .filter(({ silence = 0, isUnclear }) => silence <= (isUnclear ? LIKELY_SILENCE : SILENCE))
        .map(({ silence = 1, ...line }) => ({ ...line, isDoubted: silence > DOUBT }))
    : undefined;

/** Words of a piece of sound, with the times of its lines if the model tells them. */
async function hearSound(models: Models, { bytes, contentType }: Sound, isTimeless: boolean, hints: Hints) {
  const server = models.settings.speechModel;
  if (!server || server === BUILT_IN) throw new ModelFailure(503, 'model_away');
  const form = new FormData();
  form.append('file', new File([bytes], `recording${fileEnding(contentType)}`, { type: contentType }));
  form.append('model', server.model);
  form.append('response_format', isTimeless ? 'json' : 'verbose_json');
  for (const [name, hint] of Object.entries(hints)) if (hint) form.append(name, hint);
  const answer = (await requestModel(server, 'audio/transcriptions', form, models)) as {
    text?: unknown;
    segments?: unknown;
  } | null;
  const lines = isTimeless ? undefined : linesOf(answer?.segments);
  // Silence has an empty text; an answer without any, such as an error with status 200, is none.
  if (!lines && typeof answer?.text !== 'string') throw new ModelFailure(422, 'model_refused');
  return { text: String(answer?.text ?? '').trim(), lines };
}

/** Hints to leave out, one after the other, when a server refuses a piece. */
const LEFT_OUT: HintName[][] = [[], ['prompt'], ['language'], ['language', 'prompt']];

/** Hears a piece with as many hints as the server takes. Undefined when it refuses the piece without them too. */
async function hearPiece(models: Models, sound: Sound, { isTimeless, refused = [] }: Heard, hints: Hints) {
  const names = (['language', 'prompt'] as const).filter((name) => hints[name] && !refused.includes(name));
  for (const leftOut of LEFT_OUT.filter((some) => some.every((name) => names.includes(name)))) {
    const sent = Object.fromEntries(
      names.filter((name) => !leftOut.includes(name)).map((name) => [name, hints[name]]),
    );
    try {
      const piece = await hearSound(models, sound, isTimeless, sent);
      return { ...piece, refused: [...refused, ...leftOut] };
    } catch (error) {
      if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    }
  }
}

/** End of a piece: how many of its lines count, and the second at which the next piece begins. */
interface Seam {
  count: number;
  second: number;
}

/**
 * Finds the longest pause in the second half of a piece that breaks off. The rest is heard again with the next piece, so
 * that no word is lost.
 */
function findSeam(lines: Line[], length: number): Seam {
  let seam = { count: lines.length, second: length - 1, pause: 0 };
  for (const [index, { end }] of lines.entries()) {
    const next = lines[index + 1]?.start;
    // The last line may have lost its end.
    if (end < length / 2 || (next === undefined && end > length - 1)) continue;
    const pause = Math.max(0, (next ?? length) - end);
    if (pause >= seam.pause) seam = { count: index + 1, second: (next ?? length) - pause / 2, pause };
  }
  // Times that go back would have the same stretch heard for ever.
  return { ...seam, second: Math.max(seam.second, length / 2) };
}

const bare = (word = '') => word.toLowerCase().replace(/[^\p{L}\p{N}]/gu, '');

/** Limits for the words that two pieces share. Fewer may be alike by chance, and their neighbours would be lost. */
const [LONGEST_OVERLAP, SHORTEST_MATCH] = [15, 3];

/**
 * Cuts two transcripts where the second, which begins within the first, takes over. Words at the very ends may be half
 * ones, so the seam lies in the middle of what both have.
 */
export function joinOverlap(first: string, second: string): [string, string] {
  const [before, after] = [first.split(/\s+/), second.split(/\s+/)];
  let best = { length: SHORTEST_MATCH - 1, end: before.length, next: 0 };
  for (let start = Math.max(0, before.length - LONGEST_OVERLAP); start < before.length; start++) {
    for (let next = 0; next < Math.min(LONGEST_OVERLAP, after.length); next++) {
      let length = 0;
      while (bare(before[start + length]) && bare(before[start + length]) === bare(after[next + length]))
        length++;
      if (length > best.length) best = { length, end: start + length, next: next + length };
    }
  }
  return [before.slice(0, best.end).join(' '), after.slice(best.next).join(' ')];
}

/** Line of a transcript, from one of a piece that begins at the second `from`. */
export const toSegment = (from: number, { start, end, text, isUnclear, isDoubted }: Line): HeardLine => ({
  speaker: '',
  text,
  start: Math.round((from + start) * 1000),
  end: Math.round((from + end) * 1000),
  ...(isUnclear && { isUnclear }),
  ...(isDoubted && { isDoubted }),
});

/** Transcript with the lines of a further piece, and the place where the next piece begins. */
function addPiece(
  { lines, isTimeless }: Heard,
  { refused, ...piece }: { text: string; lines?: Line[]; refused: HintName[] },
  { from, to, isLast }: { from: number; to: number; isLast: boolean },
): Heard {
  const length = to - from;
  if (piece.lines) {
    const { count, second } = isLast
      ? { count: piece.lines.length, second: length }
      : findSeam(piece.lines, length);
    const added = piece.lines.slice(0, count).map((line) => toSegment(from, line));
    return { lines: [...lines, ...added], until: isLast ? to : from + second, isTimeless, refused };
  }
  const last = lines.at(-1);
  const [before, text] = last ? joinOverlap(last.text, piece.text) : ['', piece.text];
  return {
    lines: [
      ...lines.slice(0, -1),
      ...(last ? [{ ...last, text: before }] : []),
      ...(text ? [toSegment(from, { start: 0, end: length, text })] : []),
    ],
    until: to,
    isTimeless,
    refused,
  };
}

/** Goes on behind a piece that can't be heard. */
export const leaveOut = (heard: Heard, from: number, to: number): Heard => ({
  ...heard,
  lines: [...heard.lines, notice(PART_REFUSED, from, to)],
  failures: 0,
  until: to,
});

/**
 * Hears a recording piece by piece, however long it is, and goes on where it was left. `keep` gets what was heard
 * after each piece.
 */
export async function hearRecording(
  models: Models,
  { duration, cut }: Recording,
  heard: Heard,
  keep: (heard: Heard) => unknown,
  hints: Hints = {},
): Promise<HeardLine[]> {
  let current = heard;
  let longest = LONGEST_PIECE;
  while (current.until < duration) {
    const { until, isTimeless } = current;
    // Starts 0.1 s earlier: packets that begin before the cut are left out.
    const from = Math.max(0, until - (isTimeless ? OVERLAP : 0.1));
    const to = Math.min(duration, from + (isTimeless ? Math.min(longest, TIMELESS_PIECE) : longest));
    const sound = await cut(from, to).catch((error) => {
      if (error instanceof ModelFailure && !error.isPassing) return 'damaged' as const;
      throw error;
    });
    if (sound === 'damaged') {
      current = leaveOut(current, from, to);
      continue;
    }
    if (sound && sound.bytes.length > MOST_BYTES) {
      longest = (to - from) / 2;
      continue;
    }
    if (!sound) {
      current = { ...current, until: to };
      continue;
    }
    const piece = await hearPiece(models, sound, current, hints);
    if (!piece && isTimeless) {
      // Who has heard others may refuse this one alone.
      if (!current.lines.some(wasSaid)) throw new ModelFailure(422, 'model_refused');
      current = leaveOut(current, from, to);
    }
    // Some models refuse to tell times.
    else if (!piece || (!isTimeless && !piece.lines)) current = { ...current, isTimeless: true };
    else {
      current = addPiece(current, piece, { from, to, isLast: to >= duration });
      await keep(current);
    }
  }
  return current.lines;
}
