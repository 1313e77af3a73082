import { expect, it } from 'vitest';
import { moveEnd, parseTime } from './stretch.ts';

it('reads minutes and seconds', () => {
  const texts = ['0:5', '00:50', '62:05', ' 1: 5s', '1:75', 'abc', '12', '-1:20', '1:2:3', ''];
  expect(texts.map(parseTime)).toEqual([5, 50, 3725, 65, ...Array(6).fill(undefined)]);
});

it('keeps both ends apart and within the recording', () => {
  expect(moveEnd({ start: 0, end: 30 }, 'start', 40, 60)).toEqual({ start: 29, end: 30 });
  expect(moveEnd({ start: 20, end: 30 }, 'end', 10, 60)).toEqual({ start: 20, end: 21 });
  expect(moveEnd({ start: 20, end: 30 }, 'end', 90, 60)).toEqual({ start: 20, end: 60 });
});
