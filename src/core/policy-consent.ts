import { queryOptions, skipToken, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useAlertContext } from '../ui/alerts.tsx';
import { instance } from './api/client.ts';
import { endpoints } from './api/endpoints.ts';
import { formatErrorMessage } from './api/error-texts.ts';
import { useFailureAlert } from './failure-alert.ts';

/** Terms that a member last accepted in a team. */
export interface PolicyConsent {
  version?: string;
  /** Day in UTC, as "YYYY-MM-DD". */
  lastAcceptedTerms?: string;
}

interface Member {
  teamId: string;
  accountId: string;
}

async function getAppConfig() {
  return (await instance.get(endpoints.v1.config.getAppConfig)).data;
}

const appConfigQuery = queryOptions({
  queryKey: ['app-config'],
  queryFn: getAppConfig,
  select: ({ data }) => data,
  // People keep the application open for weeks; new terms still reach them the same day.
  refetchInterval: 10 * 60_000,
});

export const useAppConfig = () => useQuery(appConfigQuery);

const consentPaths = endpoints.v1.teams.members.preferences;

async function getPolicyConsent({ teamId, accountId }: Member) {
  const path = consentPaths.getPolicyConsent(teamId, accountId);
  return (await instance.get(path)).data;
}

async function setPolicyConsent({ teamId, accountId, ...consent }: Member & Required<PolicyConsent>) {
  await instance.put(consentPaths.setPolicyConsent(teamId, accountId), consent);
}

const policyConsentQuery = (teamId?: string, accountId?: string) =>
  queryOptions({
    queryKey: ['policy-consent', teamId, accountId],
    queryFn: teamId && accountId ? () => getPolicyConsent({ teamId, accountId }) : skipToken,
    select: ({ data }) => data,
  });

export function usePolicyConsent({ teamId, accountId }: Partial<Member>) {
  const query = useQuery(policyConsentQuery(teamId, accountId));
  useFailureAlert(query.error);
  return query;
}

export function useSetPolicyConsent() {
  const queryClient = useQueryClient();
  const { showAlert } = useAlertContext();
  return useMutation({
    mutationFn: setPolicyConsent,
    onError: (error) => {
      console.error('Error setting policy consent:', error);
      showAlert(formatErrorMessage(error), 'error');
    },
    onSuccess: (_, { teamId, accountId, ...consent }) => {
      const { queryKey } = policyConsentQuery(teamId, accountId);
      // Stored at once, so that nobody is asked again while the consent is being re-read.
      queryClient.setQueryData(queryKey, { data: consent });
      queryClient.invalidateQueries({ queryKey });
    },
  });
}
