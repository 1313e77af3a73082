import { type ComponentType, createElement, isValidElement, type JSX, lazy, useState } from 'react';
import { matchRoutes, type RouteObject } from 'react-router';
import { create } from 'zustand';
import { isTextHeld } from '../ui/typed-text/held-text.ts';
import { currentRoute, isDesktopApp } from './desktop-form.ts';
import { isWorkOngoing } from './ongoing-work.ts';

interface Prepared {
  prepare?: () => Promise<void>;
}

/** Failure to load the code of a page. */
export class PageLoadError extends Error {
  /** Lets the next opening of the page load it again. React would remember the failure for good. */
  readonly forget: () => void;

  constructor(cause: unknown, forget: () => void) {
    super("This page couldn't be loaded.", { cause });
    this.name = 'PageLoadError';
    this.forget = forget;
  }
}

/**
 * Whether the window can be loaded anew. Without a connection a reload ends on the browser's own error page, from
 * which nothing leads back. The desktop application has all its files with it.
 */
export async function canReload(): Promise<boolean> {
  if (isDesktopApp) return true;
  try {
    return (await fetch(import.meta.env.BASE_URL, { cache: 'no-store' })).ok;
  } catch {
    return false;
  }
}

const SLOW_MS = 300;

const useSlowPages = create<{ count: number }>()(() => ({ count: 0 }));

/** Whether a page is slow to load its code. The page before stays in view meanwhile. */
export const useIsPageSlow = () => useSlowPages(({ count }) => count > 0);

async function tellWhenSlow<Code>(loading: Promise<Code>): Promise<Code> {
  const add = (by: number) => useSlowPages.setState(({ count }) => ({ count: count + by }));
  let isSlow = false;
  const timer = setTimeout(() => {
    isSlow = true;
    add(1);
  }, SLOW_MS);
  try {
    return await loading;
  } finally {
    clearTimeout(timer);
    if (isSlow) add(-1);
  }
}

interface Choice<Props> {
  choose: () => ComponentType<Props>;
  props: Props;
}

/** Page that stays the same while it is shown, also where its code has been loaded a second time meanwhile. */
function ChosenPage<Props extends object>({ choose, props }: Choice<Props>): JSX.Element {
  const [Page] = useState(choose);
  return createElement(Page, props);
}

/**
 * Page whose code is loaded when it is first shown, or before that by its `prepare`. Then it is shown at once: React keeps
 * whatever had to wait back for 300 ms.
 */
export function lazyPage<Name extends string, Props extends object = object>(
  load: () => Promise<Record<Name, ComponentType<Props>>>,
  name: Name,
) {
  let Loaded: ComponentType<Props> | undefined;
  const begin = () =>
    lazy<ComponentType<Props>>(async () => {
      try {
        return { default: (await tellWhenSlow(load()))[name] };
      } catch (error) {
        // A reload that helps comes first, so that no failure flashes up before it.
        await canReload();
        throw new PageLoadError(error, () => {
          Page = begin();
        });
      }
    });
  let Page: ComponentType<Props> = begin();
  const choose = () => Loaded ?? Page;
  const prepare = async () => {
    Loaded = (await load())[name];
  };
  return Object.assign((props: Props): JSX.Element => createElement(ChosenPage<Props>, { choose, props }), {
    prepare,
  });
}

/** Loads the code of the pages at an address. */
export async function prepareRoutes(routes: RouteObject[], address: string): Promise<void> {
  const { pathname } = new URL(address, window.location.origin);
  const elements = (matchRoutes(routes, pathname) ?? []).map(({ route }) => route.element);
  await Promise.all(
    elements.map((element) => isValidElement<object>(element) && (element.type as Prepared).prepare?.()),
  );
}

const LAST_RELOAD = 'reloaded-for';
const SAME_FAILURE_MS = 60_000;

/** Allows another reload for the same address, since the member has asked for the page once more. */
export const allowReload = () => sessionStorage.removeItem(LAST_RELOAD);

/**
 * Whether a page that couldn't be loaded is worth a reload: not while something records, typed words would be lost or
 * there is no connection, and not when a reload has just been tried for the same address.
 */
export async function shouldReload(): Promise<boolean> {
  if (!(await canReload()) || isWorkOngoing() || isTextHeld()) return false;
  const address = currentRoute();
  const last = JSON.parse(sessionStorage.getItem(LAST_RELOAD) ?? '{}');
  if (last.address === address && Date.now() - last.at < SAME_FAILURE_MS) return false;
  sessionStorage.setItem(LAST_RELOAD, JSON.stringify({ address, at: Date.now() }));
  return true;
}
