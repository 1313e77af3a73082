import { hearPiece } from './ears.ts';
import { directionFrom, lengthOf, likenessOf, meanVoice, unpackVoices, type Voice } from './voices.ts';

/** The voice in recordings of one person; undefined where nobody speaks, or not clearly enough. */
export async function hearVoice(files: Uint8Array[]): Promise<Voice | undefined> {
  const pieces = [];
  for (const file of files) {
    const { turns } = await hearPiece({ file, isLast: true });
    pieces.push(...turns.flatMap(({ voices }) => unpackVoices(voices)));
  }
  if (pieces.length === 0) return undefined;
  return meanVoice(
    pieces.map(({ voice }) => voice),
    pieces.map(lengthOf),
  );
}

/** Middle of several people's voices, by telephone and in rooms, too. */
const USUAL_VOICE = Float32Array.of(
  ...[
    -3.1, 2.4, 7.1, -1.1, 12.4, -0.4, -2.1, 5.7, 2.5, -1.3, 3.4, 1.9, 7.3, 1.9, -3.4, 0.4, -3.5, -1.4, -1.5,
    -4.2,
  ],
  ...[
    -1.4, 0.5, 0.4, -0.4, -1.8, -2.7, -5.4, -3.6, 0.3, 2.7, -0.2, 4.8, -0.1, 2.4, 2.3, 1.6, 0.6, -2.2, 0.6,
    1.7,
  ],
);

/**
 * Least sum of two likenesses by which a person is known: around the talk's own middle, and around all people's. Of people who
 * speak in a talk, more than nine of ten are known, and one or two of a hundred mistaken. Of others, three of ten are taken
 * for somebody, so only those may be asked for who probably speak.
 */
const LEAST_LIKENESS = 0.5;

/**
 * Tells who of a talk's voices belongs to each sample's person, counted from 1. Undefined where that is unsure, as in a talk
 * with one voice only. No voice belongs to two people.
 */
export function whoAre(voices: Voice[], samples: Voice[]): (number | undefined)[] {
  if (voices.length < 2) return samples.map(() => undefined);
  const middle = meanVoice(voices);
  const pairs = samples.flatMap((sample, index) => {
    const likenesses = voices.map((voice) =>
      [middle, USUAL_VOICE].reduce(
        (sum, from) => sum + likenessOf(directionFrom(from, voice), directionFrom(from, sample)),
        0,
      ),
    );
    const likeness = Math.max(...likenesses);
    return likeness < LEAST_LIKENESS ? [] : [{ index, who: likenesses.indexOf(likeness) + 1, likeness }];
  });
  const sure = pairs.filter((pair) =>
    pairs.every((one) => one.who !== pair.who || one.likeness <= pair.likeness),
  );
  return samples.map((_, index) => sure.find((pair) => pair.index === index)?.who);
}
