// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react';
import { useState } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { useFocusAmongButtons } from './focus-among-buttons.ts';
import { SteadyButton } from './steady-button.tsx';

afterEach(cleanup);

const button = (name: string) => screen.getByRole<HTMLButtonElement>('button', { name });

function Save({ onSave }: { onSave: () => void }) {
  const [isSaved, setIsSaved] = useState(false);
  const save = () => {
    onSave();
    setIsSaved(true);
  };
  return (
    <SteadyButton disabled={isSaved} onClick={save}>
      Save
    </SteadyButton>
  );
}

function Microphone() {
  const [isOn, setIsOn] = useState(false);
  return (
    <div {...useFocusAmongButtons()}>
      <button key={String(isOn)} type="button" onClick={() => setIsOn(!isOn)}>
        {isOn ? 'Disconnect' : 'Record'}
      </button>
    </div>
  );
}

it('keeps the focus on a button that its own press disables, and acts no second time', () => {
  const onSave = vi.fn();
  render(<Save onSave={onSave} />);
  act(() => button('Save').focus());
  fireEvent.click(button('Save'));
  fireEvent.click(button('Save'));
  expect(onSave).toHaveBeenCalledOnce();
  expect(document.activeElement).toBe(button('Save'));
  expect(button('Save').getAttribute('aria-disabled')).toBe('true');
  act(() => button('Save').blur());
  expect(button('Save').disabled).toBe(true);
});

it('gives the focus to the button that takes the place of one that a key has pressed, and not after a click', () => {
  render(<Microphone />);
  act(() => button('Record').focus());
  fireEvent.click(button('Record'));
  expect(document.activeElement).toBe(button('Disconnect'));
  // Clicks are counted, presses by keys are not.
  fireEvent.click(button('Disconnect'), { detail: 1 });
  expect(document.activeElement).toBe(document.body);
  expect(button('Record')).toBeDefined();
});
