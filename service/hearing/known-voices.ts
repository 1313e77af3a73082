import { ModelFailure } from '../models/model-server.ts';
import type { Who } from '../transcripts/hear-recording.ts';
import { hearPiece } from './ears.ts';
import {
  addVoice,
  distanceBetween,
  lengthOf,
  likenessOf,
  meanVoice,
  readNumbers,
  SIZE,
  unpackVoices,
  type Voice,
} from './voices.ts';

/** The voice in recordings of one person; undefined where nobody speaks, or not clearly enough. Damaged ones are left out. */
export async function hearVoice(files: Uint8Array[]): Promise<Voice | undefined> {
  const pieces = [];
  for (const file of files) {
    try {
      const { turns } = await hearPiece({ file, isLast: true });
      pieces.push(...turns.flatMap(({ voices }) => unpackVoices(voices)));
    } catch (error) {
      if (!(error instanceof ModelFailure) || error.isPassing) throw error;
    }
  }
  if (pieces.length === 0) return undefined;
  return meanVoice(
    pieces.map(({ voice }) => voice),
    pieces.map(lengthOf),
  );
}

/** Member of the team whose voice is known from samples. */
export interface Sample {
  name: string;
  voice: Voice;
  /** Whether they probably speak in the talk. */
  isExpected: boolean;
}

/** Directions in which microphones, rooms and telephones change a voice; `voice-matrix/learn-recordings.ts` found them out. */
const CHANGES = readNumbers('recordings.bin', SIZE);

/** A voice without what the way in which it was recorded has changed. */
function withoutChanges(voice: Voice): Voice {
  const own = Float32Array.from(voice);
  for (const change of CHANGES) addVoice(own, change, -likenessOf(own, change));
  return own;
}

/**
 * Most that lies between two recordings of a voice for it to be known, and for the voices of all who aren't expected, of whom
 * there are many. Of one person's recordings, most lie 2 to 5 apart, and of two women with alike voices one in a thousand less
 * than 4.5.
 */
const [NEAR, NEAREST] = [4.5, 3.7];

/** How much further away every other voice must be, and every other member's. */
const MARGIN = 1;

/** Distance that nobody's own voice ever has. */
const FAR = 8;

/** What samples tell of a talk: whose voices are known, and the members whose samples are like none of them. */
export function compareVoices(
  voices: ReadonlyMap<Who, Voice>,
  samples: Sample[],
): { known: Map<Who, string>; absent: string[] } {
  const heard = [...voices].map(([who, voice]) => ({ who, voice: withoutChanges(voice) }));
  const pairs = samples.flatMap((sample) => {
    const own = withoutChanges(sample.voice);
    return heard.map(({ who, voice }) => ({ who, sample, distance: distanceBetween(voice, own) }));
  });
  const known = pairs.filter(
    (pair) =>
      pair.distance <= (pair.sample.isExpected ? NEAR : NEAREST) &&
      pairs.every(
        (other) =>
          other === pair ||
          (other.who !== pair.who && other.sample !== pair.sample) ||
          other.distance >= pair.distance + MARGIN,
      ),
  );
  const isFar = (sample: Sample) =>
    pairs.every((pair) => pair.sample !== sample || pair.distance > FAR) && voices.size > 0;
  return {
    known: new Map(known.map(({ who, sample }) => [who, sample.name])),
    absent: samples.filter(isFar).map(({ name }) => name),
  };
}
