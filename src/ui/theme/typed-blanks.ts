import type { KeyboardEvent } from 'react';

/** Time after which the library begins another search for the entry whose name is typed. */
const SEARCH_MS = 500;

const ENTRIES = '[role=option], [role^=menuitem]';

let [typed, typedAt, isSearching] = ['', 0, false];

/** Handlers of a menu with which a blank can be typed, as in "United K". It otherwise chooses the marked entry. */
export const TYPED_BLANKS = {
  onKeyDownCapture(event: KeyboardEvent): void {
    const { key, target, currentTarget, timeStamp } = event;
    if (key.length > 1 || !(target as Element).matches(ENTRIES)) return;
    typed = (timeStamp - typedAt > SEARCH_MS ? '' : typed) + key.toLowerCase();
    typedAt = timeStamp;
    const names = [...currentTarget.querySelectorAll(ENTRIES)].map(({ textContent }) => textContent.trim());
    isSearching = key === ' ' && names.some((name) => name.toLowerCase().startsWith(typed));
    if (isSearching) event.preventDefault();
    else if (key === ' ') typed = '';
  },
  // The entries of some menus are chosen only when the key is released.
  onKeyUpCapture(event: KeyboardEvent): void {
    if (event.key === ' ' && isSearching) event.preventDefault();
  },
};
