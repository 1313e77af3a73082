import { expect, it } from 'vitest';
import { IdleCountdown } from './idle-countdown.ts';

/** Lets a countdown run for some seconds, with the member loud or quiet, or no level at all. */
function run(
  countdown: IdleCountdown,
  from: number,
  seconds: number,
  level: 'loud' | 'quiet' | 'none',
  step = 1,
) {
  let left = Number.NaN;
  for (let second = from + step; second <= from + seconds; second += step) {
    const now = second * 1000;
    const times = { heard: 0, loud: level === 'loud' ? now : 0, reported: level === 'none' ? 0 : now };
    left = countdown.tick(now, times);
  }
  return left;
}

it('counts quiet down to the end, and begins anew when someone speaks', () => {
  const countdown = new IdleCountdown(0);
  expect(run(countdown, 0, 780, 'quiet')).toBe(120);
  expect(run(countdown, 780, 1, 'loud')).toBe(900);
  expect(run(countdown, 781, 900, 'quiet')).toBe(0);
});

it('takes a new line of the transcript for talk, however quiet the microphone is', () => {
  const countdown = new IdleCountdown(0);
  const quiet = { heard: 0, loud: 0 };
  const left = [];
  for (let second = 60; second <= 1800; second += 60) {
    const lines = Math.floor(second / 600);
    left.push(countdown.tick(second * 1000, { ...quiet, reported: second * 1000 }, lines));
  }
  expect(Math.min(...left)).toBe(360);
  expect(run(countdown, 1800, 900, 'quiet')).toBe(0);
});

it('keeps the time in a hidden window, whose ticks come once a minute', () => {
  expect(run(new IdleCountdown(0), 0, 600, 'quiet', 60)).toBe(300);
});

it('ends no recording after a sleep or because the level is missing', () => {
  expect(run(new IdleCountdown(0), 0, 7200, 'quiet', 7200)).toBeGreaterThan(800);
  expect(run(new IdleCountdown(0), 0, 3600, 'none')).toBe(900);
});

it('waits for the next voice after "Stay connected"', () => {
  const countdown = new IdleCountdown(0);
  run(countdown, 0, 800, 'quiet');
  countdown.stay();
  expect(run(countdown, 800, 2000, 'quiet')).toBe(900);
  run(countdown, 2800, 1, 'loud');
  expect(run(countdown, 2801, 100, 'quiet')).toBe(800);
});
