import { type ComponentType, lazy } from 'react';
import { currentRoute, isDesktopApp } from './desktop-form.ts';
import { isWorkOngoing } from './ongoing-work.ts';

/** The code of a page didn't come; only a reload fetches it again. */
export class PageLoadError extends Error {
  constructor(cause: unknown) {
    super("This page couldn't be loaded.", { cause });
    this.name = 'PageLoadError';
  }
}

/**
 * Whether the window can be loaded anew. Without a connection a reload ends on the browser's own page, from which
 * nothing leads back. The desktop application has all its files with it.
 */
export async function canReload(): Promise<boolean> {
  if (isDesktopApp) return true;
  try {
    return (await fetch(import.meta.env.BASE_URL, { cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}

/** A page whose code is loaded when it is first shown. */
export function lazyPage<Name extends string, Props = object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  return lazy(async () => {
    try {
      return { default: (await load())[name] };
    } catch (error) {
      // A reload that helps comes first, so that no failure flashes up before it.
      await canReload();
      throw new PageLoadError(error);
    }
  });
}

const LAST_RELOAD = 'reloaded-for';
const SAME_FAILURE_MS = 60_000;

/**
 * Whether a page that couldn't be loaded is worth a reload: not while something records or nobody can be reached, and
 * not when a reload has just been tried for the same address.
 */
export async function shouldReload(): Promise<boolean> {
  if (!(await canReload()) || isWorkOngoing()) return false;
  const address = currentRoute();
  const last = JSON.parse(sessionStorage.getItem(LAST_RELOAD) ?? '{}');
  if (last.address === address && Date.now() - last.at < SAME_FAILURE_MS) return false;
  sessionStorage.setItem(LAST_RELOAD, JSON.stringify({ address, at: Date.now() }));
  return true;
}
