import { useEffect, useState } from 'react';
import { decodeJwtPayload } from '../core/decode-jwt-payload.ts';

const LONGEST_WAIT_MS = 60_000;

/** Time at which a link expires, in milliseconds since 1970; undefined if the text is no share token. */
export function readExpiry(token: string): number | undefined {
  const { exp } = (decodeJwtPayload(token) ?? {}) as { exp?: unknown };
  return typeof exp === 'number' && exp > 0 ? exp * 1000 : undefined;
}

/** Whether a time has passed; updates while the page stays open. */
export function useIsOver(time: number): boolean {
  const [now, setNow] = useState(Date.now);
  const isOver = time <= now;
  useEffect(() => {
    if (isOver) return;
    // Checks at least once a minute, so that a computer that slept notices soon after it wakes.
    const timer = setTimeout(() => setNow(Date.now()), Math.min(time - now, LONGEST_WAIT_MS));
    return () => clearTimeout(timer);
  }, [isOver, time, now]);
  return isOver;
}
