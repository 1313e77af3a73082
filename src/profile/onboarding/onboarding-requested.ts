import { instance } from '../../core/api/client.ts';
import { endpoints } from '../../core/api/endpoints.ts';
import { useChange } from '../../core/change.ts';
import { onboardingStatusQuery } from '../onboarding-status.ts';

/** Stores whether the member is led to the onboarding. */
async function setOnboardingRequested({
  teamId,
  accountId,
  onboardingRequested,
}: {
  teamId: string;
  accountId: string;
  onboardingRequested: boolean;
}): Promise<void> {
  const path = endpoints.v1.teams.members.setOnboardingRequested(teamId, accountId);
  await instance.post(path, { onboardingRequested });
}

export const useSetOnboardingRequested = () =>
  useChange(setOnboardingRequested, {
    refresh: ({ teamId, accountId }) => [onboardingStatusQuery(teamId, accountId).queryKey],
  });
