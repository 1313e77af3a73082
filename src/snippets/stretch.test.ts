import { expect, it } from 'vitest';
import { moveEnd, parseTime } from './stretch.ts';

it('reads minutes and seconds, with or without hours', () => {
  const texts = ['0:5', '00:50', '62:05', ' 1: 5s', '1:45:00'];
  expect(texts.map(parseTime)).toEqual([5, 50, 3725, 65, 6300]);
  for (const text of ['1:75', 'abc', '12', '-1:20', '1:60:00', '1:45:', '1:2:3:4', '']) {
    expect(parseTime(text), text).toBeUndefined();
  }
});

it('keeps both ends apart and within the recording', () => {
  expect(moveEnd({ start: 0, end: 30 }, 'start', 40, 60)).toEqual({ start: 29, end: 30 });
  expect(moveEnd({ start: 20, end: 30 }, 'end', 10, 60)).toEqual({ start: 20, end: 21 });
  expect(moveEnd({ start: 20, end: 30 }, 'end', 90, 60)).toEqual({ start: 20, end: 60 });
});
