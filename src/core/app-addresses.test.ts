// @vitest-environment happy-dom

import { expect, test } from 'vitest';
import {
  desktopToBrowserUrl,
  getCanonicalAppUrl,
  getSafeRedirectUrl,
  isActiveMeetingPath,
} from './app-addresses.ts';
import { appRoutes } from './app-routes.ts';

const own = window.location.origin;

test.each([
  [`${own}/app/calls?tab=2#top`, `${own}/app/calls?tab=2#top`],
  ['https://elsewhere.example/app', own],
  ['javascript:alert(1)', own],
  ['/app/calls', own],
  ['', own],
  [undefined, own],
])('returns from %s to %s', (origin, expected) => {
  expect(getSafeRedirectUrl(origin)).toBe(expected);
});

test('makes links that work outside this page', () => {
  expect(getCanonicalAppUrl(appRoutes.sharablePageExternal('t1', 'r1', 'a+b/c='))).toBe(
    `${own}/app/teams/t1/sharable-pages/view/r1/external?token=a%2Bb%2Fc%3D`,
  );
  const toBrowser = (url: string) => desktopToBrowserUrl(url, 'https://app.example');
  expect(toBrowser('file:///app/index.html#/app/calls?q=#1')).toBe('https://app.example/app/calls?q=#1');
  expect(toBrowser('file:///app/index.html')).toBe('https://app.example');
});

test('knows a meeting page by its path', () => {
  const paths = [
    '/app/teams/abc/meetings/xyz',
    '/app/teams/abc/meetings/xyz/history',
    '/app/teams/abc/meetings/',
  ];
  expect(paths.map(isActiveMeetingPath)).toEqual([true, false, false]);
});
