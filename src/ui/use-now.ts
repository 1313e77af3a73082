import { useEffect, useState } from 'react';

/** Longest wait of one timer, so that a computer that slept notices soon after it wakes what has come meanwhile. */
const LONGEST_WAIT_MS = 60_000;

/** Current time, updated whenever one of the moments has come. */
export function useNow(moments: number[]): number {
  const [now, setNow] = useState(Date.now);
  const next = Math.min(...moments.filter((moment) => moment > now));
  // Another moment may have come since the last look.
  const [known, setKnown] = useState(next);
  if (known !== next) {
    setKnown(next);
    setNow(Date.now());
  }
  useEffect(() => {
    if (next === Number.POSITIVE_INFINITY) return;
    const timer = setTimeout(() => setNow(Date.now()), Math.min(next - now, LONGEST_WAIT_MS));
    return () => clearTimeout(timer);
  }, [next, now]);
  return now;
}
