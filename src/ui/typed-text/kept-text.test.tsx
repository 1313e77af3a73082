// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useForm } from 'react-hook-form';
import { afterEach, expect, it } from 'vitest';
import { keepUnsavedText, useKeptForm } from './kept-text.ts';

afterEach(cleanup);

function Form({ place, title = 'Title' }: { place: string; title?: string }) {
  const methods = useForm({ values: { text: 'Stored', title } });
  useKeptForm(place, methods.formState.isDirty, methods);
  return (
    <>
      <input {...methods.register('text')} />
      <output>{methods.watch('title')}</output>
    </>
  );
}

const field = () => screen.getByRole<HTMLInputElement>('textbox');

it('brings typed text back once, where it was typed, and only when something took its screen away', () => {
  const { unmount } = render(<Form place="a" />);
  fireEvent.input(field(), { target: { value: 'Typed' } });
  keepUnsavedText();
  unmount();
  const closesAtOnce = () => dispatchEvent(new Event('beforeunload', { cancelable: true }));
  expect(closesAtOnce()).toBe(false);
  for (const [place, text] of [
    ['b', 'Stored'],
    ['a', 'Typed'],
    ['a', 'Stored'],
  ] as const) {
    const next = render(<Form place={place} />);
    expect(field().value).toBe(text);
    next.unmount();
  }
  expect(closesAtOnce()).toBe(true);
});

it('leaves beside it what a colleague has changed meanwhile', () => {
  const { unmount } = render(<Form place="a" />);
  fireEvent.input(field(), { target: { value: 'Typed' } });
  keepUnsavedText();
  unmount();
  render(<Form place="a" title="New title" />);
  expect([field().value, screen.getByRole('status').textContent]).toEqual(['Typed', 'New title']);
});
