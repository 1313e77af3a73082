import { readdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { EigenvalueDecomposition, Matrix } from 'ml-matrix';
import { makeRandom } from '../../writing/learning/random.ts';
import { SAMPLE_RATE } from '../decode-sound.ts';
import { describeSound } from '../describe-voice.ts';
import { cutStretches } from '../find-speakers.ts';
import { findSpeech } from '../find-speech.ts';
import { lengthOf, SIZE } from '../voices.ts';
import { record, room, TELEPHONE, type Way } from './record.ts';

/*
 * Learns what tells voices apart: `npx node service/hearing/voice-matrix/learn.ts PEOPLE`. It needs an ffmpeg, such as Debian's.
 *
 * PEOPLE is a folder with a folder of recordings for each person, one voice in each. `train-clean-100` of the LibriSpeech corpus
 * is such a folder, with 251 people (https://www.openslr.org/12). Ten seconds of each are heard, which takes half an hour.
 *
 * Then run `learn-recordings.ts`, since what it has learned fits one matrix only.
 */

/** Seconds of speech that are heard of each person, and lengths of the pieces in which they are. */
const [ENOUGH, SHORTEST, LONGEST] = [10, 0.5, 2];

/** Main directions that are looked at. Those of them that tell people apart best are kept. */
const LOOKED_AT = 250;

/** How much more a direction counts that tells people apart better: 0 is not at all, 0.5 fully. */
const SHARPNESS = 0.2;

/** Share of the mean scatter that is added in each direction, so that rare ones don't count too much. */
const RIDGE = 0.1;

/** Another room with another microphone each time. */
function anyRoom(random: () => number): Way {
  const between = (least: number, most: number) => least + (most - least) * random();
  const tone = Array.from({ length: 9 }, (_, index) => `entry(${index * 1000},${between(-9, 9)})`);
  const echo = room(between(0.2, 0.7), between(0.03, 0.06), Math.round(between(1, 1e6)));
  return [`${echo},firequalizer=gain_entry='${tone.join(';')}'`];
}

/** Describes pieces of what a person says, each as it was recorded, by telephone and in two rooms. */
async function describePerson(folder: string, random: () => number): Promise<number[][]> {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.(flac|wav)$/.test(file))
    .sort();
  const rows: number[][] = [];
  let heard = 0;
  for (const file of files.map((name) => path.join(folder, name))) {
    if (heard >= ENOUGH) break;
    const sound = record(file, ['anull']);
    const pieces = cutStretches(await findSpeech(sound), LONGEST).filter(
      (piece) => lengthOf(piece) > SHORTEST,
    );
    const ways: Way[] = [[TELEPHONE, '-ar', '8000', '-c:a', 'pcm_mulaw'], anyRoom(random), anyRoom(random)];
    for (const version of [sound, ...ways.map((way) => record(file, way))]) {
      for (const { start, end } of pieces) {
        rows.push(await describeSound(version.slice(start * SAMPLE_RATE, end * SAMPLE_RATE)));
      }
    }
    heard += pieces.reduce((sum, piece) => sum + lengthOf(piece), 0);
  }
  return rows;
}

/** How numbers change together, on average over the rows of a table. */
const scatterOf = (rows: Matrix): Matrix => {
  const centered = rows.clone().center('column');
  return centered.transpose().mmul(centered).div(rows.rows);
};

/** The directions in which a scatter is greatest, as columns, and how great it is there. */
function findDirections(scatter: Matrix, count: number): { directions: Matrix; sizes: number[] } {
  const found = new EigenvalueDecomposition(scatter, { assumeSymmetric: true });
  // They come in the order of their sizes, the greatest last.
  const kept = Array.from({ length: count }, (_, index) => scatter.rows - 1 - index);
  return {
    directions: found.eigenvectorMatrix.subMatrixColumn(kept),
    sizes: kept.map((index) => found.realEigenvalues[index]!),
  };
}

/** Finds the directions in which people differ, and pieces of one person hardly do: linear discriminant analysis. */
function learn(people: number[][][]): Matrix {
  const all = new Matrix(people.flat());
  const spread = all.standardDeviation('column').map((number) => number + 1e-6);
  const main = findDirections(scatterOf(all.divRowVector(spread)), LOOKED_AT).directions;
  const seen = people.map((rows) => new Matrix(rows).divRowVector(spread).mmul(main));

  const within = Matrix.zeros(LOOKED_AT, LOOKED_AT);
  for (const rows of seen) within.add(scatterOf(rows).mul(rows.rows / all.rows));
  within.add(Matrix.eye(LOOKED_AT).mul((RIDGE * within.trace()) / LOOKED_AT));
  const { directions, sizes } = findDirections(within, LOOKED_AT);
  const even = directions.divRowVector(sizes.map(Math.sqrt));

  const between = scatterOf(new Matrix(seen.map((rows) => rows.mean('column'))));
  const best = findDirections(even.transpose().mmul(between).mmul(even), SIZE);
  const weighed = best.directions.mulRowVector(best.sizes.map((size) => Math.max(0, size) ** SHARPNESS));
  return main.mmul(even).mmul(weighed).divColumnVector(spread);
}

const [source = '.'] = process.argv.slice(2);
const folders = readdirSync(source, { withFileTypes: true }).filter((entry) => entry.isDirectory());
const people: number[][][] = [];
for (const [index, { name }] of folders.entries()) {
  people.push(await describePerson(path.join(source, name), makeRandom(index + 1)));
  console.log(`Heard ${name}: ${people.at(-1)!.length} pieces`);
}
const matrix = learn(people.filter((rows) => rows.length > 1));
const numbers = new Float16Array(matrix.to1DArray());
writeFileSync(new URL('./voices.bin', import.meta.url), new Uint8Array(numbers.buffer));
process.exit();
