import { useEffect, useState } from 'react';

const WINDOW_EVENTS = [
  'mousemove',
  'mousedown',
  'keypress',
  'keydown',
  'scroll',
  'click',
  'touchstart',
  'touchmove',
];

/** Whether nobody has done anything for the given time. A playing recording counts as activity. */
export function useIdleTimeout(timeout: number): boolean {
  const [isIdle, setIsIdle] = useState(false);
  useEffect(() => {
    const watch = new AbortController();
    let timer = setTimeout(() => setIsIdle(true), timeout);
    const wake = () => {
      clearTimeout(timer);
      setIsIdle(false);
      timer = setTimeout(() => setIsIdle(true), timeout);
    };
    const options = { passive: true, signal: watch.signal };
    for (const event of WINDOW_EVENTS) window.addEventListener(event, wake, options);
    // Media events don't bubble, but they pass the window in the capture phase.
    window.addEventListener('timeupdate', wake, { ...options, capture: true });
    return () => {
      watch.abort();
      clearTimeout(timer);
    };
  }, [timeout]);
  return isIdle;
}
