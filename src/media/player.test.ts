import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { Player } from './player.ts';

/** Stand-in for a media element, with as much of it as a player touches. */
class FakeElement extends EventTarget {
  currentTime = 0;
  duration = Number.NaN;
  readyState = 0;
  volume = 1;
  paused = true;
  refuses = false;
  async play() {
    this.paused = false;
    this.dispatchEvent(new Event('play'));
    if (this.refuses) throw new DOMException('No source', 'NotSupportedError');
  }
  pause() {
    if (this.paused) return;
    this.paused = true;
    this.dispatchEvent(new Event('pause'));
  }
  load(duration: number) {
    this.duration = duration;
    this.dispatchEvent(new Event('loadedmetadata'));
  }
}

function makePlayer(duration?: number) {
  const player = new Player();
  const element = new FakeElement();
  const release = player.attach(element as unknown as HTMLMediaElement);
  if (duration) element.load(duration);
  return { player, element, release, state: () => player.state.getState() };
}

beforeEach(() => vi.stubGlobal('requestAnimationFrame', () => 0));
afterEach(() => vi.unstubAllGlobals());

test('only one player sounds, and a closed one is left alone', async () => {
  const [first, second, third] = [makePlayer(), makePlayer(), makePlayer()];
  await first.player.play();
  await second.player.play();
  expect([first.element.paused, first.state().isPlaying, second.state().isPlaying]).toEqual([
    true,
    false,
    true,
  ]);
  second.release?.();
  const pause = vi.spyOn(second.element, 'pause');
  await third.player.play();
  expect(pause).not.toHaveBeenCalled();
});

test.each([
  [4.6, -10, 0],
  [95.4, 10, 100],
  [12.5, 10, 23],
])('from %d s a skip by %d s leads to %d s', (from, by, to) => {
  const { player, element, state } = makePlayer(100.9);
  element.currentTime = from;
  player.skip(by);
  expect([element.currentTime, state().timeProgress]).toEqual([to, to]);
});

test('a skip forward works before the length is known', () => {
  const { player, element } = makePlayer(Number.POSITIVE_INFINITY);
  element.currentTime = 5;
  player.skip(10);
  expect(element.currentTime).toBe(15);
});

test('a position asked for before the recording is there is taken up', () => {
  const player = new Player();
  player.seek(42);
  const element = new FakeElement();
  player.attach(element as unknown as HTMLMediaElement);
  element.load(60);
  expect([element.currentTime, element.paused]).toEqual([42, true]);
});

test('a start that the browser refuses shows as paused', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  const { player, element, state } = makePlayer();
  element.refuses = true;
  await player.play();
  expect([state().isPlaying, logged.mock.calls.length]).toEqual([false, 1]);
});
