/*
 * Counts outcomes over all talks together, with wrong ones measured against proposals and right
 * ones against said values, so proposing little can't pass either.
 */
import { expect, test } from 'vitest';
import { countOutcomes, proposeAfter, readUnseenValues } from './measure-values.ts';

test.each(['nobody', 'numbers', 'names'] as const)(
  'values are proposed rightly or not at all, with speakers told apart by %s',
  (teller) => {
    const { proposed, wrong, said, right } = countOutcomes(
      readUnseenValues().flatMap((talk) => proposeAfter(talk, teller)),
    );
    expect(wrong / proposed).toBeLessThan(0.05);
    expect(right / said).toBeGreaterThan(0.8);
  },
);
