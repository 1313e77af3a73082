// @vitest-environment happy-dom
import { expect, it } from 'vitest';
import { guardDoubleClicks } from './second-press.ts';

it('ignores the second press of a double click that falls on another control', () => {
  guardDoubleClicks();
  document.body.innerHTML = `
    <button></button> <li role="menuitem"></li> <li role="menuitemcheckbox"></li> <li role="option"></li>`;
  const [button, ...entries] = document.querySelectorAll('button, li');
  const pressed: Element[] = [];
  for (const control of [button!, ...entries]) control.addEventListener('click', () => pressed.push(control));
  const press = (control: Element, detail: number) => {
    for (const type of ['mousedown', 'mouseup', 'click']) {
      control.dispatchEvent(new MouseEvent(type, { bubbles: true, cancelable: true, detail }));
    }
  };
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
