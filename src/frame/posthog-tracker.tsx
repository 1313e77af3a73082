import { useEffect, useRef } from 'react';
import { type Location, useLocation } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { readScopes } from '../core/permissions.tsx';
import { type AnalyticsClient, useAnalyticsClient } from '../core/product-analytics.ts';
import { hasScopeWithHierarchy } from '../core/scopes.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { useTeamsContext } from '../core/teams.tsx';
import { useTeamIntegrations } from '../integrations/team-integrations.ts';
import { useGetVoIPBillingDetails } from '../voip/billing.ts';

/** Tells product analytics who works in which team, and which screens are opened. */
export function PostHogTracker() {
  const client = useAnalyticsClient();
  // A component of its own, so that nothing is read without a client.
  return client ? <Tracker client={client} /> : null;
}

function Tracker({ client }: { client: AnalyticsClient }) {
  const accountId = useAccountContext().account?.$id;
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const location = useLocation();

  const integrations = useTeamIntegrations({ teamId });
  const maySeeBilling = hasScopeWithHierarchy(readScopes(teamId), 'billing.view');
  const billing = useGetVoIPBillingDetails(teamId, maySeeBilling);
  const { teams } = useTeamsContext();
  const isTeamKnown = teamId ? !integrations.isLoading && !billing.isLoading : teams.length === 0;
  const atsConnected = Object.values(integrations.data ?? {}).some(
    (connection) => connection?.type === 'ats' && connection.connected,
  );
  const voipEnabled = Boolean(billing.data);

  useEffect(() => {
    if (accountId) client.identify(accountId);
  }, [client, accountId]);

  useEffect(() => {
    if (teamId && isTeamKnown) client.group('team', teamId, { teamId, atsConnected, voipEnabled });
  }, [client, teamId, isTeamKnown, atsConnected, voipEnabled]);

  // A view belongs to the member and the team, so it waits until both are told.
  const captured = useRef<Location>(undefined);
  useEffect(() => {
    if (!isTeamKnown || captured.current === location) return;
    captured.current = location;
    client.capture('$pageview');
  }, [client, location, isTeamKnown]);

  return null;
}
