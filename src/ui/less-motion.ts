const LESS_MOTION = '(prefers-reduced-motion: reduce)';

/** Behaviour for scripts that scroll: at once for people who have asked their system for less motion. */
export const scrollBehavior = (): ScrollBehavior =>
  window.matchMedia(LESS_MOTION).matches ? 'instant' : 'smooth';
