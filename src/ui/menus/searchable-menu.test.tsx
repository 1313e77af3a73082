// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type MenuOption, SearchableMenu } from './searchable-menu.tsx';
import { SearchableMultiSelect } from './searchable-multi-select.tsx';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  cleanup();
  vi.useRealTimers();
});

/** Lets time pass, and renders the changes. */
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms));

const ADA = { id: 'a', name: 'Ada' };
const open = () => fireEvent.click(screen.getByRole('button', { name: /^Record:/ }));
const type = (value: string) => fireEvent.change(screen.getByRole('textbox'), { target: { value } });
const entries = () => screen.getAllByRole('menuitem').map((item) => item.textContent);

it('shows what the newest text found, whatever older searches still bring', async () => {
  const answers: Record<string, (options: MenuOption[]) => void> = {};
  const loadOptions = vi.fn(
    (text: string) => new Promise<MenuOption[]>((resolve) => (answers[text] = resolve)),
  );
  const onChange = vi.fn();
  const props = { label: 'Record', loadOptions, onChange };
  const menu = render(<SearchableMenu {...props} />);
  open();
  await pass(1000);
  expect(loadOptions).not.toHaveBeenCalled();

  type('a');
  type('ad');
  await pass(500);
  type('ada');
  await pass(500);
  expect(loadOptions.mock.calls.map(([text]) => text)).toEqual(['ad', 'ada']);
  answers.ada?.([ADA]);
  answers.ad?.([{ id: 'x', name: 'Adam' }]);
  await pass(0);
  expect(entries()).toEqual(['Ada']);
  fireEvent.click(screen.getByRole('menuitem', { name: 'Ada' }));
  expect(onChange).toHaveBeenCalledWith(ADA);

  // The next opening begins with what is chosen.
  menu.rerender(<SearchableMenu {...props} value={ADA} />);
  await pass(1000);
  open();
  expect(screen.getByRole('button', { name: 'Unlink Ada' })).toBeTruthy();
  menu.rerender(<SearchableMenu {...props} value={ADA} isRequired />);
  expect(screen.queryByRole('button', { name: 'Unlink Ada' })).toBeNull();
  expect(screen.queryByText('No options found')).toBeNull();
});

it('words a failed search, and unlinks the chosen option', async () => {
  const onChange = vi.fn();
  const loadOptions = vi.fn().mockRejectedValue(new Error('offline'));
  vi.spyOn(console, 'error').mockImplementation(() => {});
  const formatFailure = (error: unknown) => `Nothing found: ${(error as Error).message}`;
  render(<SearchableMenu label="Record" value={ADA} {...{ loadOptions, formatFailure, onChange }} />);
  open();
  fireEvent.click(screen.getByRole('button', { name: 'Unlink Ada' }));
  expect(onChange).toHaveBeenCalledWith(null);
  open();
  type('b');
  await pass(500);
  expect(entries()).toEqual(['Nothing found: offline']);
});

it('leads from the search field to the first match, and not to what clears the selection', () => {
  const onChange = vi.fn();
  const bo = { id: 'b', name: 'Bo' };
  render(<SearchableMultiSelect label="Person" value={[ADA]} options={[ADA, bo]} onChange={onChange} />);
  fireEvent.click(screen.getByRole('button', { name: /^Person:/ }));
  type('bo');
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'ArrowDown' });
  expect(document.activeElement?.textContent).toBe('Bo');
  fireEvent.click(document.activeElement!);
  expect(onChange).toHaveBeenCalledWith([ADA, bo]);
  type('nobody');
  screen.getByRole('textbox').focus();
  fireEvent.keyDown(screen.getByRole('textbox'), { key: 'ArrowDown' });
  expect(document.activeElement).toBe(screen.getByRole('textbox'));
});
