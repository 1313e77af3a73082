import { type ReactNode, useState } from 'react';
import { useLocation } from 'react-router';
import { isActiveMeetingPath } from '../core/app-addresses.ts';
import { appPaths } from '../core/app-paths.ts';
import { appRoutes, exactly } from '../core/app-routes.ts';
import { NoPermissionFallback } from '../core/no-permission-fallback.tsx';
import { NoTeam } from '../core/no-team.tsx';
import { Page } from '../core/page.tsx';
import { findTeamById, useAddressTeamId, useTeamsContext } from '../core/teams.tsx';
import { useIsTextHeld } from '../ui/typed-text/held-text.ts';

const SHARED_PAGE = exactly(appPaths.sharablePageExternal);

/** Screen of the current address, or the reason why it shows nothing: the member is in no team, or not in this one. */
export function TeamGate({ children }: { children: ReactNode }) {
  const { pathname } = useLocation();
  const { teams, isInitialized } = useTeamsContext();
  const teamId = useAddressTeamId();
  const isMember = findTeamById(teamId, teams) !== null;
  // Somebody who is removed meanwhile keeps the page while unsaved words stand on it. A live meeting tells it itself.
  const [openedId, setOpenedId] = useState<string | null>(null);
  if (isMember && openedId !== teamId) setOpenedId(teamId);
  const isTextHeld = useIsTextHeld();
  const isKept = teamId !== null && openedId === teamId && (isTextHeld || isActiveMeetingPath(pathname));

  const needsTeam = teamId !== null || pathname === appRoutes.calls;
  if (!isInitialized || !needsTeam || SHARED_PAGE.test(pathname) || isKept) return children;
  if (teams.length === 0) {
    return (
      <Page title="No Team">
        <NoTeam />
      </Page>
    );
  }
  if (teamId === null || isMember) return children;
  return (
    <Page title="Another Team">
      <NoPermissionFallback
        title="You're not part of this team"
        message="Somebody in the team can invite you. Your own teams stand at the top of the dashboard."
      />
    </Page>
  );
}
