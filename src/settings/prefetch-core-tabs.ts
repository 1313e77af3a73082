import { useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { usePermissions } from '../core/permissions.tsx';
import { teamPreferencesQuery } from '../core/team-preferences.ts';
import { teamIntegrationsQuery } from '../integrations/team-integrations.ts';
import { meetingTypesQuery } from '../meeting-types/meeting-types.ts';
import { notificationsQuery } from '../preferences/notification-preferences.ts';
import { voipBillingQuery } from '../voip/billing.ts';

/** Loads the data of the other settings tabs ahead, so that they open at once. */
export function usePrefetchCoreTabsData(teamId: string, accountId?: string): void {
  const queryClient = useQueryClient();
  const { hasScope } = usePermissions();
  useEffect(() => {
    if (!accountId) return;
    if (hasScope('meeting-types.view')) {
      queryClient.prefetchQuery(meetingTypesQuery(teamId, { includeArchived: true, includeDraft: true }));
    }
    if (hasScope('integrations.view')) queryClient.prefetchQuery(teamIntegrationsQuery(teamId));
    queryClient.prefetchQuery(notificationsQuery({ teamId, accountId }));
    queryClient.prefetchQuery(teamPreferencesQuery(teamId));
    if (hasScope('billing.view')) queryClient.prefetchQuery(voipBillingQuery(teamId));
  }, [queryClient, hasScope, teamId, accountId]);
}
