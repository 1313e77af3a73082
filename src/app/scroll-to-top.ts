import { useEffectEvent, useLayoutEffect } from 'react';
import { useLocation, useNavigationType } from 'react-router';
import { appPaths } from '../core/app-paths.ts';
import { exactly } from '../core/app-routes.ts';
import { atLogout } from '../core/logout.ts';
import { useTeamStore } from '../core/selected-team.ts';

/** Time for which a page's place is kept after the member has left it. */
const KEPT_MS = 5 * 60_000;

const { dashboard, calls, people, settings } = appPaths;

/** Lists from which members open one record after the other. */
const LISTS = [
  ...[dashboard, calls, people],
  ...[settings.integrations, settings.meetingTypes, settings.roles, settings.webhooks],
].map(exactly);

/** Places of the pages that were left, by team and path. */
const places = new Map<string, { top: number; leftAt: number }>();
atLogout(() => places.clear());

// By itself, the browser would scroll the page that is being left.
history.scrollRestoration = 'manual';

/** Scrolls to a place as soon as the page is long enough, unless the member moves first. Returns how to stop it. */
function scrollTo(top: number): () => void {
  const hasArrived = () => {
    window.scrollTo(0, top);
    return window.scrollY >= Math.floor(top);
  };
  if (hasArrived()) return () => {};
  const moves = ['wheel', 'touchstart', 'pointerdown', 'keydown'];
  const observer = new ResizeObserver(() => hasArrived() && stop());
  const stop = () => {
    observer.disconnect();
    for (const move of moves) window.removeEventListener(move, stop);
  };
  observer.observe(document.body);
  for (const move of moves) window.addEventListener(move, stop);
  return stop;
}

/** Begins each page at its top. Lists, and pages to which a step back leads, open where the member left them. */
export function ScrollToTop() {
  const { pathname, state } = useLocation();
  const isStep = useNavigationType() === 'POP';
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const findPlace = useEffectEvent((key: string) => {
    const place = places.get(key);
    // A link may name the part of the page to which it leads.
    const isKept = isStep || (!state?.scrollTo && LISTS.some((list) => list.test(pathname)));
    return place && isKept && Date.now() - place.leftAt < KEPT_MS ? place.top : 0;
  });
  // A layout effect, so that the page is measured before the next one takes its place.
  useLayoutEffect(() => {
    const key = `${teamId} ${pathname}`;
    const stop = scrollTo(findPlace(key));
    return () => {
      stop();
      places.set(key, { top: window.scrollY, leftAt: Date.now() });
    };
  }, [pathname, teamId]);
  return null;
}
