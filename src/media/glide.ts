import { scrollBehavior } from '../ui/less-motion.ts';

/** Share of the remaining way that one frame covers. */
const PACE = 0.25;
/** Frames without movement after which the way has ended: a list may still grow as its last rows are drawn. */
const STILL_FRAMES = 5;

/**
 * Scrolls a list smoothly until the row stands the given number of pixels below its upper edge, or the reader takes
 * over. Rows that were never in view have only a guessed height, so each frame measures the way anew. `onEnd` is told
 * whether the row was reached.
 */
export function glide(
  list: HTMLElement,
  row: Element,
  below: number,
  onEnd: (hasArrived: boolean) => void,
): () => void {
  const ended = new AbortController();
  const end = (hasArrived: boolean) => {
    if (ended.signal.aborted) return;
    ended.abort();
    onEnd(hasArrived);
  };
  const stop = () => end(false);
  const pace = scrollBehavior() === 'smooth' ? PACE : 1;
  let stillFrames = 0;
  const move = () => {
    if (ended.signal.aborted) return;
    const way = row.getBoundingClientRect().top - list.getBoundingClientRect().top - below;
    const before = list.scrollTop;
    list.scrollTop += Math.sign(way) * Math.min(Math.abs(way), Math.max(1, Math.abs(way) * pace));
    stillFrames = list.scrollTop === before ? stillFrames + 1 : 0;
    if (stillFrames < STILL_FRAMES) requestAnimationFrame(move);
    else end(true);
  };
  for (const event of ['wheel', 'pointerdown', 'keydown']) {
    list.addEventListener(event, stop, { signal: ended.signal, passive: true });
  }
  requestAnimationFrame(move);
  return stop;
}
