import { appRoutes } from './app-routes.ts';

/** Pages that people open from outside, and to which a sign-in leads back. */
const WAITING_PAGES: string[] = [
  // Links that verify an e-mail address lead there.
  appRoutes.profile,
  appRoutes.oauthAuthorize,
  appRoutes.zoomVideoLanding,
  appRoutes.zoomPhoneLanding,
];

/**
 * Page that waits for the sign-in, if any does. It stands in `returnUrl`, or in `from` where the service had ended the
 * session. No other address is honoured.
 */
export function getWaitingPage(loginQuery: URLSearchParams): string | undefined {
  const address = loginQuery.get('returnUrl') ?? loginQuery.get('from') ?? '';
  return WAITING_PAGES.includes(address.split('?')[0]!) ? address : undefined;
}

/** Address after a sign-in. */
export const getSignInTarget = (loginQuery: URLSearchParams): string =>
  getWaitingPage(loginQuery) ?? appRoutes.dashboard;
