import { expect, test } from 'vitest';
import { withoutQueries } from './product-analytics.ts';

test('no captured address carries a query', () => {
  const event = {
    $current_url: 'https://app.example/auth/magic-link?token=abc',
    $session: { entry: 'file:///index.html#/reset-password?userId=1&secret=2', path: '/app?code=3#top' },
    question: 'Who? When?',
    count: 2,
  };
  expect(withoutQueries(event)).toEqual({
    $current_url: 'https://app.example/auth/magic-link',
    $session: { entry: 'file:///index.html#/reset-password', path: '/app#top' },
    question: 'Who? When?',
    count: 2,
  });
});
