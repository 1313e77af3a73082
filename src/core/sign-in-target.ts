import { appRoutes } from './app-routes.ts';

/** Pages that people come to from outside, and to which a sign-in leads back. */
const WAITING_PAGES: string[] = [
  appRoutes.oauthAuthorize,
  appRoutes.zoomVideoLanding,
  appRoutes.zoomPhoneLanding,
];

/** Where a sign-in leads: to the start page, or back to a page that asked for it. No other address is honoured. */
export function getSignInTarget(loginQuery: URLSearchParams): string {
  const returnUrl = loginQuery.get('returnUrl') ?? '';
  return WAITING_PAGES.includes(returnUrl.split('?')[0]!) ? returnUrl : appRoutes.dashboard;
}
