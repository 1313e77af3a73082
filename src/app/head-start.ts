import { accountDetailsQuery } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { currentRoute } from '../core/desktop-form.ts';
import { queryClient } from '../core/query-client.ts';
import { isSignedIn } from '../core/session.ts';
import { teamsQuery } from '../core/teams.tsx';

/** Asks for what the signed-in screens wait for, while their code is still on its way. */
export function takeHeadStart(): void {
  if (!isSignedIn()) return;
  void queryClient.prefetchQuery(accountDetailsQuery());
  void queryClient.prefetchQuery(teamsQuery);
  if (currentRoute() === appRoutes.dashboard) import('../dashboard/dashboard.tsx').catch(() => {});
}
