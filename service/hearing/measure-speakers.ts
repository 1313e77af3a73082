import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import type { TranscriptSegment } from '../../src/meetings/meeting-details.ts';
import { nameVoices, type People } from '../speakers/name-voices.ts';
import { type HeardLine, NOTHING_HEARD, type Who } from '../transcripts/hear-recording.ts';
import { compareVoices, hearVoice } from './known-voices.ts';
import { listen } from './listen.ts';
import { openRecording } from './open-recording.ts';
import type { Voice } from './voices.ts';

/*
 * Shows who is told apart and who is named in talks of which is known who speaks: `npx node service/hearing/measure-speakers.ts
 * FOLDER`. Each talk has three files there:
 *
 *   NAME.webm         the recording, also in another format
 *   NAME.json         what is said in it: [{ "speaker", "text", "start", "end" }], in milliseconds
 *   NAME.people.json  what is known of the people, as `../speakers/name-voices.ts` takes it, and further:
 *                     "situation"  talks with the same one are counted together
 *                     "samples"    names of members who have voice samples, which are in `voices/MEMBER.webm`
 *
 * What was heard is kept in `NAME.heard.json`, so that names alone are measured in a moment. Delete it to hear a talk again.
 */

type Facts = Omit<People, 'known' | 'absent'> & { situation?: string; samples?: string[] };

const readJson = (file: string) => JSON.parse(readFileSync(file, 'utf8'));

/** Reads what a file keeps, or makes it. */
async function keptIn<Content>(file: string, make: () => Promise<Content>): Promise<Content> {
  if (!existsSync(file)) writeFileSync(file, JSON.stringify(await make()));
  return readJson(file);
}

async function hear(folder: string, name: string) {
  const file = readdirSync(folder).find(
    (one) => one.startsWith(`${name}.`) && !/\.(?:json|txt|facts)$/.test(one),
  );
  const kept = await keptIn(path.join(folder, `${name}.heard.json`), async () => {
    const recording = await openRecording(path.join(folder, file ?? name));
    const { lines, voices } = await listen(recording, NOTHING_HEARD, () => {});
    return { lines, voices: [...voices].map(([who, voice]) => [who, [...voice]] as const) };
  });
  const voices = new Map(kept.voices.map(([who, voice]) => [who, Float32Array.from(voice)]));
  return { lines: kept.lines, voices };
}

async function readSample(folder: string, member: string): Promise<Voice> {
  const file = path.join(folder, 'voices', `${member}.webm`);
  const voice = await keptIn(file.replace('.webm', '.heard.json'), async () => [
    ...((await hearVoice([readFileSync(file)])) ?? []),
  ]);
  return Float32Array.from(voice);
}

/** Who really says a line: whoever speaks most while it lasts. */
function speakerOf({ start, end }: HeardLine, said: TranscriptSegment[]): string {
  const shared = (one: TranscriptSegment) => Math.min(end, one.end) - Math.max(start, one.start);
  return said.reduce((best, one) => (shared(one) > shared(best) ? one : best)).speaker;
}

/** Who each voice is: each person has one at most, the voice that says most of their lines. */
function matchVoices(lines: { who?: Who; speaker: string }[]): Map<Who, string> {
  const matched = new Map<Who, string>();
  const pairs = Map.groupBy(lines, ({ who, speaker }) => JSON.stringify([who, speaker]));
  for (const [line] of [...pairs.values()].sort((a, b) => b.length - a.length)) {
    const { who, speaker } = line!;
    if (who === undefined || matched.has(who) || [...matched.values()].includes(speaker)) continue;
    matched.set(who, speaker);
  }
  return matched;
}

async function measure(folder: string, name: string) {
  const {
    situation = '',
    samples = [],
    ...people
  }: Facts = readJson(path.join(folder, `${name}.people.json`));
  const said: TranscriptSegment[] = readJson(path.join(folder, `${name}.json`));
  const { lines, voices } = await hear(folder, name);
  const known = compareVoices(
    voices,
    await Promise.all(
      samples.map(async (member) => ({
        name: member,
        voice: await readSample(folder, member),
        isExpected: member === people.member || people.invited?.includes(member) === true,
      })),
    ),
  );
  const { names } = nameVoices(lines, { ...people, ...known });
  const heard = lines.map((line) => ({ who: line.who, speaker: speakerOf(line, said), text: line.text }));
  const matched = matchVoices(heard);
  const isOne = new Set(said.map(({ speaker }) => speaker)).size === 1;
  const apart = heard.filter(({ who, speaker }) =>
    who === undefined ? isOne : matched.get(who) === speaker,
  ).length;
  const wrongLines = heard.filter(({ who, speaker }) => (names.get(who ?? 0) ?? speaker) !== speaker);
  const results = [...new Set(said.map(({ speaker }) => speaker))].map((speaker) => {
    const [who] = [...matched].find(([, person]) => person === speaker) ?? [];
    const given = who === undefined ? undefined : names.get(who);
    return { speaker, given, result: given === undefined ? 'open' : given === speaker ? 'right' : 'wrong' };
  });
  return { name, situation, share: apart / heard.length, results, wrongLines };
}

type Measured = Awaited<ReturnType<typeof measure>>;

const count = (talks: Measured[], result: string) =>
  talks.flatMap(({ results }) => results).filter((one) => one.result === result).length;

const percent = (share: number) => `${Math.round(100 * share)} %`;

function describe(title: string, talks: Measured[]): string {
  const share = talks.reduce((sum, talk) => sum + talk.share, 0) / talks.length;
  const good = talks.filter((talk) => talk.share >= 0.9).length;
  const wrongLines = talks.reduce((sum, talk) => sum + talk.wrongLines.length, 0);
  return `| ${[
    title,
    talks.length,
    percent(share),
    good,
    ...['right', 'open', 'wrong'].map((result) => count(talks, result)),
    wrongLines,
  ].join(' | ')} |`;
}

const [folder = ''] = process.argv.slice(2);
const names = readdirSync(folder)
  .filter((file) => file.endsWith('.people.json'))
  .map((file) => file.replace('.people.json', ''));
const talks = await Promise.all(names.map((name) => measure(folder, name)));
const worstFirst = talks.toSorted(
  (a, b) =>
    count([b], 'wrong') - count([a], 'wrong') ||
    b.wrongLines.length - a.wrongLines.length ||
    a.share - b.share,
);
for (const { name, situation, share, results, wrongLines } of worstFirst) {
  console.log(`\n${name} (${situation}): ${percent(share)} of the lines under the right speaker`);
  for (const { speaker, given, result } of results)
    console.log(`  ${speaker}: ${result === 'wrong' ? `wrong, as ${given}` : result}`);
  for (const { speaker, text } of wrongLines.slice(0, 3))
    console.log(`  Under a wrong name: ${speaker}: ${text}`);
}
console.log(`
| situation | talks | lines under the right speaker | at least nine of ten | people named rightly | open | wrongly | lines under a wrong name |
|---|---|---|---|---|---|---|---|`);
for (const [situation, own] of Map.groupBy(talks, (talk) => talk.situation))
  console.log(describe(situation, own));
console.log(describe('all', talks));
process.exit();
