/**
 * Whether the interface runs inside the desktop application. There it is loaded from a local file, and screen
 * addresses live in the fragment after "#".
 */
export const isDesktopApp = globalThis.navigator?.userAgent.includes('Electron/') ?? false;

/** Path of the current screen, with its query. */
export function currentRoute(): string {
  const { hash, pathname, search } = window.location;
  return isDesktopApp ? hash.slice(1) || '/' : pathname + search;
}

/** Path of the current screen alone. */
export const currentPath = (): string => currentRoute().replace(/\?.*/, '');

/**
 * Opens a screen from outside the router: the web form loads the page anew, the desktop form changes the
 * screen within the loaded page.
 */
export function openRoute(route: string): void {
  if (isDesktopApp) window.location.hash = `#${route}`;
  else window.location.assign(route);
}
