import { expect, test } from 'vitest';
import { getMeetingTypeDetailLevel } from './detail-level.ts';

test.each([
  [[0.5, 1, -1], 0.5],
  [[1, 1, 0.5], 1],
  [[-1, 1], null],
  [[0.5, 0.5], 0.5],
  [[], null],
])('categories of %j make the style %d', (levels, expected) => {
  const categories = levels.map((detailLevel) => ({
    detailLevel,
    name: '',
    prompt: '',
    manualOnly: false,
    externalFieldIds: [],
  }));
  expect(getMeetingTypeDetailLevel({ noteTemplate: { categories, email: false } })).toBe(expected);
});
