import { expect, test, vi } from 'vitest';
import {
  calculateOnboardingProgress,
  onboardingStepsFor,
  transformOnboardingStatus,
} from '../onboarding-status.ts';
import { findNextStep } from './use-onboarding.ts';

// Without an extension there is no step to install it.
vi.hoisted(() => vi.stubEnv('VITE_EXTENSION_ID', 'abcdefghijklmnopabcdefghijklmnop'));

const mayAll = () => true;
const steps = onboardingStepsFor(mayAll);

/** Completion with the given steps done, by their numbers. */
const completionOf = (...done: number[]) =>
  transformOnboardingStatus(
    mayAll,
    {
      onboardingPhoneNumberConnected: done.includes(2),
      onboardingVoipConnected: done.includes(4),
      onboardingAtsConnected: done.includes(5),
      onboardingCalendarConnected: done.includes(6),
    },
    { onboardingPasswordReset: done.includes(1), onboardingRegionSet: true },
    done.includes(3),
  )!;

const keyOf = (step: number) => steps[step - 1]?.key;

test.each([
  { done: [], after: 0, next: 1 },
  { done: [1, 3], after: 0, next: 2 },
  { done: [1, 3], after: 2, next: 4 },
  { done: [3, 4, 5, 6], after: 2, next: undefined },
  { done: [], after: 6, next: undefined },
  { done: [1, 2, 3, 4, 5, 6], after: 0, next: undefined },
])('with $done done, step $next follows step $after', ({ done, after, next }) => {
  expect(findNextStep(steps, completionOf(...done), keyOf(after))).toBe(next && keyOf(next));
});

test('a region without a number, or the reverse, is not enough; a third is 33 per cent', () => {
  const prefs = { onboardingPasswordReset: true, onboardingRegionSet: false };
  const half = transformOnboardingStatus(mayAll, { onboardingPhoneNumberConnected: true }, prefs);
  expect(half).toMatchObject({ onboardingRegionAndPhoneNumberConnected: false });
  expect(
    [1, 2, 4, 5].map((count) =>
      calculateOnboardingProgress(completionOf(...[1, 2, 3, 4, 5, 6].slice(0, count))),
    ),
  ).toEqual([17, 33, 67, 83]);
});

test('a role that may neither add numbers nor connect systems is asked for the rest, and can complete it', () => {
  const mayNothing = () => false;
  expect(onboardingStepsFor(mayNothing).map(({ title }) => title)).toEqual([
    'Set Your Password',
    'Set Your Region',
    "Install Noterra's Browser Extension",
  ]);
  const prefs = { onboardingPasswordReset: true, onboardingRegionSet: true };
  const completion = transformOnboardingStatus(mayNothing, {}, prefs, true)!;
  expect(calculateOnboardingProgress(completion)).toBe(100);
});
