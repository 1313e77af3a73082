// @vitest-environment happy-dom
import { beforeAll, expect, it } from 'vitest';
import { guardDoubleClicks } from './second-press.ts';

beforeAll(guardDoubleClicks);

const press = (control: Element, detail: number) => {
  for (const type of ['mousedown', 'mouseup', 'click']) {
    control.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail }));
  }
};

it('ignores the second press of a double click that falls on another control', () => {
  document.body.innerHTML = `
    <button></button> <li role="menuitem"></li> <li role="menuitemcheckbox"></li> <li role="option"></li>`;
  const [button, ...entries] = document.querySelectorAll('button, li');
  const pressed: Element[] = [];
  for (const control of [button!, ...entries]) control.addEventListener('click', () => pressed.push(control));
  for (const entry of entries) {
    press(button!, 1);
    press(entry, 2);
  }
  expect(pressed).toEqual([button, button, button]);
  press(button!, 1);
  press(button!, 2);
  press(entries[0]!, 1);
  expect(pressed.slice(3)).toEqual([button, button, entries[0]]);
});

it('lets a control become its opposite only once in a double click', () => {
  document.body.innerHTML = `
    <button>Pause</button> <button aria-label="Mute" aria-pressed="false"></button> <button>Louder</button>
    <input type="checkbox">`;
  const [pause, mute, louder] = document.querySelectorAll('button') as Iterable<HTMLButtonElement>;
  const presses = { pause: 0, mute: 0, louder: 0 };
  pause!.onclick = () => {
    presses.pause++;
    pause!.textContent = pause!.textContent === 'Pause' ? 'Resume' : 'Pause';
  };
  mute!.onclick = () => {
    presses.mute++;
    mute!.setAttribute('aria-pressed', String(mute!.getAttribute('aria-pressed') !== 'true'));
  };
  louder!.onclick = () => presses.louder++;
  const box = document.querySelector('input')!;
  for (const control of [pause!, mute!, louder!, box]) for (const detail of [1, 2, 3]) press(control, detail);
  expect(presses).toEqual({ pause: 1, mute: 1, louder: 3 });
  expect(box.checked).toBe(true);
  press(pause!, 1);
  press(box, 1);
  expect([pause!.textContent, box.checked]).toEqual(['Pause', false]);
});
