// @vitest-environment happy-dom
import { render } from '@testing-library/react';
import { expect, test, vi } from 'vitest';
import { AnnounceKit } from './announce-kit.tsx';

vi.mock('../core/settings.ts', () => ({ settings: { announcementWidgetUrl: 'https://widget.example' } }));

test('the service is told what is known of the member, and shows one widget at a time', () => {
  const shown: { onInit: (widget: { destroy: () => void }) => void }[] = [];
  window.announcekit = { push: (widget) => shown.push(widget as (typeof shown)[number]) };
  const feed = (teamId: string) => (
    <AnnounceKit audience={{ user: { id: 'anna' }, data: { teamId, region: undefined } }}>Bell</AnnounceKit>
  );
  const [first, second] = [vi.fn(), vi.fn()];
  const { rerender, unmount } = render(feed('one'));
  rerender(feed('one'));
  expect(shown).toEqual([
    expect.objectContaining({
      widget: 'https://widget.example',
      boosters: true,
      user: { id: 'anna' },
      data: { teamId: 'one' },
    }),
  ]);
  shown[0]!.onInit({ destroy: first });

  rerender(feed('two'));
  expect(shown[1]).toMatchObject({ data: { teamId: 'two' } });
  expect(first).toHaveBeenCalledOnce();
  // The service may be slower than the member.
  unmount();
  shown[1]!.onInit({ destroy: second });
  expect(second).toHaveBeenCalledOnce();
});
