/*
 * Checks who gets each line once all voices of a talk are known. `makeTalk` builds talks of
 * made-up voices, whose lines and turns go through `settleSpeakers` as if a recording had been
 * heard. In place of hearing sound again, each test passes a function that either changes nothing
 * or shows which turns it was given.
 */
import { expect, it } from 'vitest';
import type { Heard, Who } from '../transcripts/hear-recording.ts';
import { UNHEARD } from '../transcripts/notices.ts';
import { settleSpeakers } from './settle-speakers.ts';
import { packVoices } from './voices.ts';

/** Where a line is heard: a side of a call, or one recording of everybody. */
type Place = 'member' | 'guest' | undefined;

/** A talk of ten rounds in which each of the people says some pieces, with a voice that varies a little. */
function makeTalk(people: [place: Place, voice: number][], count = 4): Heard {
  // A fixed seed gives the same voices and variations on each run, so that no test fails by
  // chance.
  let state = 1;
  const random = () => {
    state = (state * 48_271) % 2_147_483_647;
    return state / 2_147_483_647 - 0.5;
  };
  // A voice's numbers lie within 3 of zero, and each piece strays from them by 1 at most, so that
  // pieces of one voice stay closer together than two voices.
  const voices = Array.from({ length: 4 }, () => Array.from({ length: 40 }, () => 6 * random()));
  const lines: Heard['lines'] = [];
  const turns: NonNullable<Heard['turns']> = [];
  for (let turn = 0; turn < people.length * 10; turn++) {
    // Leaves a pause as long as one piece: with four pieces, a turn begins every 6 s and lasts 4.8
    // s.
    const second = turn * 1.2 * (count + 1);
    const [place, person] = people[turn % people.length]!;
    const pieces = Array.from({ length: count }, (_, index) => ({
      start: second + index * 1.2,
      end: second + index * 1.2 + 1.2,
      voice: Float32Array.from(voices[person]!, (number) => 10 + number + 2 * random()),
    }));
    const [start, end] = [second * 1000, (second + 1.2 * count) * 1000];
    lines.push({ speaker: '', text: `${place} ${person}`, start, end, who: place });
    turns.push({
      start,
      end,
      voices: packVoices(pieces, second),
      isSide: place === 'member',
      isGuest: place === 'guest',
    });
  }
  return { lines, turns, until: 600, isTimeless: false };
}

// People are numbered only on a side with several voices, the member's side first. With two at
// each end, the member's are 1 and 2 and the guests 3 and 4, which in the order of speaking gives
// 1, 3, 2, 4.
it.each<[string, [place: Place, voice: number][], Who[]]>([
  [
    'a call of two people',
    [
      ['member', 0],
      ['guest', 1],
    ],
    ['member', 'guest'],
  ],
  [
    'two people at the member’s microphone',
    [
      ['member', 0],
      ['guest', 1],
      ['member', 2],
    ],
    [1, 'guest', 2],
  ],
  [
    'two people at each end',
    [
      ['member', 0],
      ['guest', 1],
      ['member', 2],
      ['guest', 3],
    ],
    [1, 3, 2, 4],
  ],
  [
    'one recording of everybody',
    [
      [undefined, 0],
      [undefined, 1],
    ],
    [1, 2],
  ],
])('settles who speaks in %s', async (_, people, who) => {
  const { lines, voices } = await settleSpeakers(makeTalk(people), async () => undefined);
  expect(lines.slice(0, people.length).map((line) => line.who)).toEqual(who);
  expect(new Set(lines.map((line) => line.who))).toEqual(new Set(who));
  expect(new Set(voices.keys())).toEqual(new Set(who));
});

it('names nobody in a recording of one voice, which may be that of people who sound alike', async () => {
  const { lines, voices } = await settleSpeakers(makeTalk([[undefined, 0]]), async () => undefined);
  expect(lines.every(({ who }) => who === undefined)).toBe(true);
  expect(voices.size).toBe(0);
});

it('leaves words that can’t be made out to the end of a call at which they were said, and to nobody in a room', async () => {
  /** Who said the second turn, of which nothing is understood. */
  const whoWasMissed = async (people: [place: Place, voice: number][]) => {
    const { lines, turns, ...talk } = makeTalk(people);
    const missed = { ...lines[1]!, text: UNHEARD, who: 'guest' as const };
    // Without its turn, the line has no voice to go by, only the end at which it was said.
    const heard = { ...talk, turns: turns!.toSpliced(1, 1), lines: lines.toSpliced(1, 1, missed) };
    return (await settleSpeakers(heard, async () => undefined)).lines[1]?.who;
  };
  const [member, guest]: [place: Place, voice: number][] = [
    ['member', 0],
    ['guest', 1],
  ];
  expect(await whoWasMissed([member!, guest!])).toBe('guest');
  // Only lines that were heard make a talk a call, so the missed one doesn't, though it's marked
  // as the guest's.
  expect(await whoWasMissed([member!])).toBeUndefined();
});

it('hears again at once what one person says in turns that were parted, and no other turns', async () => {
  const heard = makeTalk(
    [
      [undefined, 0],
      [undefined, 1],
      [undefined, 1],
    ],
    2,
  );
  const { lines } = await settleSpeakers(heard, async ({ from, spoken: [first, ...others] }) => [
    {
      speaker: '',
      text: `${others.length + 1} pieces`,
      start: (from + first!.start) * 1000,
      end: 0,
      who: first!.person,
    },
  ]);
  // The second and third turn of each round become one, so four lines cover two rounds. The first
  // keeps its text from `makeTalk`, as it isn't heard again.
  expect(lines.slice(0, 4).map(({ text, who }) => [text, who])).toEqual([
    ['undefined 0', 1],
    ['4 pieces', 2],
    ['undefined 0', 1],
    ['4 pieces', 2],
  ]);
});

it('hears again, with what was said before them, words that were missed though nobody paused', async () => {
  const { lines, ...heard } = makeTalk([
    [undefined, 0],
    [undefined, 1],
  ]);
  // The turn stays here, and its missed line joins it to the one before.
  const missed = lines.with(1, { ...lines[1]!, text: UNHEARD });
  const again: number[] = [];
  await settleSpeakers({ ...heard, lines: missed }, async ({ spoken }) => {
    again.push(...new Set(spoken.map(({ person }) => person!)));
    return undefined;
  });
  // A second call would add further numbers, so this also shows that nothing else is heard again.
  expect(again).toEqual([1, 2]);
});
