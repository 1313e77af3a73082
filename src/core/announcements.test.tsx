// @vitest-environment happy-dom
import { act, render } from '@testing-library/react';
import { MemoryRouter, useNavigate } from 'react-router';
import { expect, test, vi } from 'vitest';
import { allowsBoosters } from '../frame/paths.ts';
import { useAnnounceKitRouteCleanup } from './announcements.ts';

vi.mock('./settings.ts', () => ({ settings: { announcementWidgetUrl: 'https://widget.example' } }));

let navigate: ReturnType<typeof useNavigate>;
function Screen({ allowed }: { allowed: boolean }) {
  navigate = useNavigate();
  useAnnounceKitRouteCleanup(allowed);
  return null;
}

test.each([
  ['/app', true],
  ['/app/teams/t1/analytics', true],
  ['/app/teams/t1/settings/general', true],
  ['/app/teams/t1/settings/meeting-types/m1', false],
  ['/app/teams/t1/meetings/m1/history', false],
  ['/app/teams/t1/persons/p1', false],
  ['/app/profile', false],
  ['/login/password', false],
])('boosters on %s: %s', (path, expected) => {
  expect(allowsBoosters(path)).toBe(expected);
});

test('boosters go with their screen, and at once where none are allowed', () => {
  vi.useFakeTimers();
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const screen = (allowed: boolean) => (
    <MemoryRouter initialEntries={['/app']}>
      <Screen allowed={allowed} />
    </MemoryRouter>
  );
  const hide = vi.fn();
  const broken = () => {
    throw new Error('broken');
  };
  window.announcekit = { push: vi.fn(), boosters: [{ hide: broken }, { hide, modal: { hide } }] };
  const addBar = () => {
    document.body.insertAdjacentHTML('beforeend', '<div class="announcekit-booster-bar"></div>');
  };
  const bars = () => document.querySelectorAll('.announcekit-booster-bar').length;

  addBar();
  const { rerender } = render(screen(true));
  expect(bars()).toBe(1);
  act(() => navigate('/app/calls'));
  expect(bars()).toBe(0);
  expect(hide).toHaveBeenCalledTimes(2);

  rerender(screen(false));
  addBar();
  vi.advanceTimersByTime(10);
  expect(bars()).toBe(0);
  vi.useRealTimers();
});
