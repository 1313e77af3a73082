import { isDesktopApp } from './desktop-form.ts';
import { settings } from './settings.ts';

/**
 * Address of the web application, for links that leave the running page. The desktop application's own address is a
 * local file, which means nothing elsewhere.
 */

const APP_BASE_URL = settings.appUrl;

function getBaseCanonicalAppUrl(): string {
  return isDesktopApp ? APP_BASE_URL : window.location.origin;
}

export function getCanonicalAppUrl(routePath: string, appBaseUrl = getBaseCanonicalAppUrl()): string {
  return appBaseUrl + routePath;
}

/** Address to return to after a visit to an outside site: the given one if it belongs to this application. */
export function getSafeRedirectUrl(originUrl?: string | null): string {
  const isOwn = originUrl && URL.parse(originUrl)?.origin === window.location.origin;
  return isOwn ? originUrl : getCanonicalAppUrl('');
}

export function desktopToBrowserUrl(url: string, appBaseUrl = APP_BASE_URL): string {
  const fragment = url.indexOf('#');
  return fragment < 0 ? appBaseUrl : appBaseUrl + url.slice(fragment + 1);
}

export function isActiveMeetingPath(pathname: string): boolean {
  return /\/meetings\/[^/]+$/.test(pathname);
}
