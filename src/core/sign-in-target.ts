import { appRoutes } from './app-routes.ts';

/**
 * Where a sign-in leads: to the start page, or back to the page on which an outside application asks for
 * access. No other address is honoured.
 */
export function getSignInTarget(loginQuery: URLSearchParams): string {
  const returnUrl = loginQuery.get('returnUrl') ?? '';
  return returnUrl.split('?')[0] === appRoutes.oauthAuthorize ? returnUrl : appRoutes.dashboard;
}
