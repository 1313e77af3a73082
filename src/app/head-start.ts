import { accountDetailsQuery } from '../core/account.tsx';
import { appPaths } from '../core/app-paths.ts';
import { anyOf, appRoutes } from '../core/app-routes.ts';
import { currentRoute } from '../core/desktop-form.ts';
import { queryClient } from '../core/query-client.ts';
import { isSignedIn } from '../core/session.ts';
import { teamsQuery } from '../core/teams.tsx';

const REVIEW = anyOf(appPaths.meetingHistory, appPaths.meetingHistorySingular);

/** Requests the data that the signed-in screens need while their code is still loading. Settles once both are there. */
export async function takeHeadStart(): Promise<void> {
  if (!isSignedIn()) return;
  const route = currentRoute();
  // Side by side with the list of all screens.
  if (route === appRoutes.dashboard) import('../dashboard/dashboard.tsx').catch(() => {});
  if (REVIEW.test(route)) import('../review/meeting-history.tsx').catch(() => {});
  await Promise.all([
    queryClient.prefetchQuery(accountDetailsQuery()),
    queryClient.prefetchQuery(teamsQuery),
    import('./routes.tsx').then(({ prepareScreen }) => prepareScreen(route)),
  ]);
}
