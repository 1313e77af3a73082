import { appRoutes } from './app-routes.ts';

const WAITING_PAGES: string[] = [
  appRoutes.oauthAuthorize,
  appRoutes.zoomVideoLanding,
  appRoutes.zoomPhoneLanding,
];

/** Whether an address is a page that people open from outside, such as by a mailed link. A sign-in leads back there. */
export function isWaitingPage(address: string): boolean {
  const [path = '', query] = address.split('?');
  // A link that verifies an e-mail address leads to the profile.
  const isVerifying = path === appRoutes.profile && new URLSearchParams(query).has('secret');
  return isVerifying || WAITING_PAGES.includes(path);
}

/**
 * Page that waits for the sign-in, if any does. It stands in `returnUrl`, or in `from` where the service had ended the
 * session. No other address is honoured.
 */
export function getWaitingPage(loginQuery: URLSearchParams): string | undefined {
  const address = loginQuery.get('returnUrl') ?? loginQuery.get('from') ?? '';
  return isWaitingPage(address) ? address : undefined;
}

/** Address after a sign-in. */
export const getSignInTarget = (loginQuery: URLSearchParams): string =>
  getWaitingPage(loginQuery) ?? appRoutes.dashboard;
