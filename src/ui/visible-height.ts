/** CSS variable with the height that the keyboard of an iPhone leaves; unset where the browser makes the page smaller itself. */
const NAME = '--visible-height';

/** CSS variable with the height at the window's end that something else covers. */
export const COVERED_BELOW = '--covered-below';

/** Greatest height of what must stay in view. */
export const VISIBLE_HEIGHT = `min(var(${NAME}, 100dvh), 100dvh - var(${COVERED_BELOW}, 0px))`;

const { visualViewport: visible } = globalThis;

visible?.addEventListener('resize', () => {
  const { style } = document.documentElement;
  // Whoever enlarges a part of the page sees less of it, too.
  const isCovered = visible.scale === 1 && visible.height < innerHeight - 1;
  if (isCovered) style.setProperty(NAME, `${visible.height}px`);
  else style.removeProperty(NAME);
});
