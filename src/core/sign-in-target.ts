import { appRoutes } from './app-routes.ts';

/** Pages that people open from outside, and to which a sign-in leads back. */
const WAITING_PAGES: string[] = [
  // Links that verify an e-mail address lead there.
  appRoutes.profile,
  appRoutes.oauthAuthorize,
  appRoutes.zoomVideoLanding,
  appRoutes.zoomPhoneLanding,
];

/** Address after a sign-in: the start page, or a page that asked for the sign-in. No other address is honoured. */
export function getSignInTarget(loginQuery: URLSearchParams): string {
  const returnUrl = loginQuery.get('returnUrl') ?? '';
  return WAITING_PAGES.includes(returnUrl.split('?')[0]!) ? returnUrl : appRoutes.dashboard;
}
