import { accountDetailsQuery } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { currentRoute } from '../core/desktop-form.ts';
import { queryClient } from '../core/query-client.ts';
import { isSignedIn } from '../core/session.ts';
import { teamsQuery } from '../core/teams.tsx';

/** Requests the data that the signed-in screens need while their code is still loading. */
export function takeHeadStart(): void {
  if (!isSignedIn()) return;
  void queryClient.prefetchQuery(accountDetailsQuery());
  void queryClient.prefetchQuery(teamsQuery);
  if (currentRoute() === appRoutes.dashboard) import('../dashboard/dashboard.tsx').catch(() => {});
}
