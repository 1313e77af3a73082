import { useEffect, useEffectEvent } from 'react';
import { isTextHeld } from './held-text.ts';

interface Need {
  /** Forgets what is kept in the browser and would be saved by a later page. */
  discard?: () => void;
}

const needs = new Set<Need>();

/** Keeps the page when the session ends, until the returned function is called. */
export function needPage(discard?: () => void): () => void {
  const need = { discard };
  needs.add(need);
  return () => void needs.delete(need);
}

/** Whether something on the page is not saved yet, so that the end of the session must not take the page away. */
export const isPageNeeded = () => isTextHeld() || needs.size > 0;

/** Forgets what was typed on the page, also where that would outlive it: its member doesn't want it any more. */
export function discardUnsaved(): void {
  for (const { discard } of needs) discard?.();
}

/**
 * Keeps the page when the session ends. Nobody is asked before it is closed: what isn't saved outlives it, unless
 * `discard` forgets it.
 */
export function useNeededPage(isNeeded: boolean, discard?: () => void): void {
  const forget = useEffectEvent(() => discard?.());
  useEffect(() => (isNeeded ? needPage(() => forget()) : undefined), [isNeeded]);
}

/** Lets the browser ask before the page is closed or reloaded, until the returned function is called. */
export function guardPage(): () => void {
  const release = needPage();
  const ask = (event: BeforeUnloadEvent) => event.preventDefault();
  addEventListener('beforeunload', ask);
  return () => {
    removeEventListener('beforeunload', ask);
    release();
  };
}

/** Function that is told whether something is needed now. It calls `begin` then, and what that returns once it isn't any more. */
export function whileNeeded(begin: () => () => void): (isNeeded: boolean) => void {
  let end: (() => void) | undefined;
  return (isNeeded) => {
    if (isNeeded) end ??= begin();
    else {
      end?.();
      end = undefined;
    }
  };
}
