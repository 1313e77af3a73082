import { useEffect } from 'react';
import { isTextHeld } from './held-text.ts';

const needs = new Set<symbol>();

function needPage(): () => void {
  const need = Symbol();
  needs.add(need);
  return () => void needs.delete(need);
}

/** Whether something on the page is not saved yet, so that the end of the session must not take the page away. */
export const isPageNeeded = () => isTextHeld() || needs.size > 0;

/** Keeps the page when the session ends. Nobody is asked before it is closed: what isn't saved outlives it. */
export function useNeededPage(isNeeded: boolean): void {
  useEffect(() => (isNeeded ? needPage() : undefined), [isNeeded]);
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
