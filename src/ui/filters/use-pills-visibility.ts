import { useRef, useState } from 'react';

/** Delay after which the pills return: the search box may have lost the focus to a click that isn't over. */
const PILLS_RETURN_MS = 250;

/** Hides filter pills while a search box beside them has the focus and needs their room. */
export function usePillsVisibility() {
  const [arePillsVisible, setVisible] = useState(true);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const onSearchFocusChange = (hasFocus: boolean) => {
    clearTimeout(timer.current);
    if (hasFocus) setVisible(false);
    else timer.current = setTimeout(() => setVisible(true), PILLS_RETURN_MS);
  };
  return { arePillsVisible, onSearchFocusChange };
}
