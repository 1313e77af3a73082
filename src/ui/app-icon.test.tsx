// @vitest-environment happy-dom
import { render, screen } from '@testing-library/react';
import { expect, test } from 'vitest';
import { AppIcon } from './app-icon.tsx';

test('draws the bundled icon at the named size, unless a size is given', () => {
  const { container } = render(
    <>
      <AppIcon icon="mdi:close" aria-label="close" fontSize="large" />
      <AppIcon icon="mdi:close" sx={{ fontSize: 40 }} />
    </>,
  );
  const named = screen.getByRole('img', { name: 'close' });
  expect(named.querySelector('path')).not.toBeNull();
  expect(getComputedStyle(named).fontSize).toBe('24px');
  expect(getComputedStyle(container.lastElementChild!).fontSize).toBe('40px');
});
