import { queryOptions, skipToken, useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { settings } from '../core/settings.ts';
import { findTeamPreference, getTeamPreferences } from '../core/team-preferences.ts';
import { getTeams } from '../core/teams.tsx';
import { getLocalStorage } from '../ui/local-storage.ts';

const REFERRALS_ENABLED = 'isReferralsEnabled';

/** The address with which a member recommends Noterra; empty if there is none yet. */
async function getReferralLink({ accountId }: { accountId: string }): Promise<string> {
  const path = endpoints.v1.accounts.getPartnerStackReferralLink(accountId);
  return (await instance.get(path)).data.data.url ?? '';
}

async function createReferralLink({ accountId }: { accountId: string }) {
  return (await instance.post(endpoints.v1.accounts.createPartnerStackReferralLink(accountId))).data;
}

const referralLinkQuery = (accountId?: string) =>
  queryOptions({
    queryKey: ['referral-link', accountId],
    queryFn: accountId && settings.hasReferrals ? () => getReferralLink({ accountId }) : skipToken,
  });

export const useGetReferralLinkQuery = ({ accountId }: { accountId?: string }) =>
  useQuery(referralLinkQuery(accountId));

export function useCreateReferralLink() {
  const queryClient = useQueryClient();
  return useMutation({
    mutationFn: createReferralLink,
    onError: (error) => console.error('The referral link could not be made:', error),
    onSuccess: (_, { accountId }) =>
      queryClient.invalidateQueries({ queryKey: referralLinkQuery(accountId).queryKey }),
  });
}

/** Whether the referral programme runs. This browser and each of the member's teams can switch it off. */
async function isReferralsEnabled(): Promise<boolean> {
  if (getLocalStorage(REFERRALS_ENABLED) === false) return false;
  for (const { $id } of (await getTeams()).data) {
    const { data } = await getTeamPreferences({ teamId: $id });
    if (findTeamPreference(data, REFERRALS_ENABLED) === 'false') return false;
  }
  return true;
}

export const useQueryIsReferralsEnabled = ({ accountId }: { accountId?: string }) =>
  useQuery({
    queryKey: [REFERRALS_ENABLED, accountId],
    queryFn: accountId && settings.hasReferrals ? isReferralsEnabled : skipToken,
  });
