import { useRef, useState } from 'react';

/** A search box takes the pills' room while it has the focus, and a moment longer: its blur may be a click. */
const PILLS_RETURN_MS = 250;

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
