// @vitest-environment happy-dom
import { Menu, MenuItem, Select } from '@mui/material';
import { ThemeProvider } from '@mui/material/styles';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, expect, it, vi } from 'vitest';
import { theme } from '../theme.ts';

afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

const COUNTRIES = ['Germany', 'United Arab Emirates', 'United Kingdom', 'United States'];

const onChoose = vi.fn();

const entries = COUNTRIES.map((country) => (
  <MenuItem key={country} value={country} onClick={() => onChoose(country)}>
    {country}
  </MenuItem>
));

it.each([
  [
    'select',
    <Select key="select" open value="Germany">
      {entries}
    </Select>,
  ],
  [
    'menu',
    <Menu key="menu" open anchorEl={() => document.body}>
      {entries}
    </Menu>,
  ],
])('a blank is part of a name that is typed in a %s, and otherwise chooses', (_, menu) => {
  // However busy the machine is, one types fast.
  vi.useFakeTimers({ toFake: ['performance'] });
  render(<ThemeProvider theme={theme}>{menu}</ThemeProvider>);
  const type = (text: string) => {
    for (const key of text) {
      const focused = document.activeElement!;
      fireEvent.keyDown(focused, { key });
      fireEvent.keyUp(focused, { key });
    }
  };
  screen.getByText('Germany', { selector: 'li' }).focus();
  type('United K');
  expect(document.activeElement?.textContent).toBe('United Kingdom');
  expect(onChoose).not.toHaveBeenCalled();
  type(' ');
  expect(onChoose).toHaveBeenCalledExactlyOnceWith('United Kingdom');
  onChoose.mockClear();
});
