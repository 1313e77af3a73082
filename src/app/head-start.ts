import { accountDetailsQuery } from '../core/account.tsx';
import { appPaths } from '../core/app-paths.ts';
import { anyOf, appRoutes } from '../core/app-routes.ts';
import { currentRoute } from '../core/desktop-form.ts';
import { queryClient } from '../core/query-client.ts';
import { isSignedIn } from '../core/session.ts';
import { teamsQuery } from '../core/teams.tsx';

const REVIEW = anyOf(appPaths.meetingHistory, appPaths.meetingHistorySingular);

/** Requests the data that the signed-in screens need while their code is still loading. */
export function takeHeadStart(): void {
  if (!isSignedIn()) return;
  void queryClient.prefetchQuery(accountDetailsQuery());
  void queryClient.prefetchQuery(teamsQuery);
  const route = currentRoute();
  if (route === appRoutes.dashboard) import('../dashboard/dashboard.tsx').catch(() => {});
  if (REVIEW.test(route)) import('../review/meeting-history.tsx').catch(() => {});
}
