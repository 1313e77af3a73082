import { useQuery } from '@tanstack/react-query';
import type { Account } from '../core/records.ts';
import {
  calculateOnboardingProgress,
  onboardingStatusQuery,
  transformOnboardingStatus,
  useExtensionStatus,
} from '../profile/onboarding-status.ts';

/** How much of the onboarding the member has done, as a whole percentage. */
export function useOnboardingProgress({ $id, prefs }: Account, teamId?: string): number {
  const { data: status } = useQuery({ ...onboardingStatusQuery(teamId, $id), refetchOnMount: 'always' });
  const { data: hasExtension } = useExtensionStatus();
  if (!status || !prefs) return 0;
  const { onboardingPasswordReset, onboardingRegionSet } = prefs;
  const merged = { ...status, onboardingPasswordReset, onboardingRegionSet };
  return calculateOnboardingProgress(transformOnboardingStatus(merged, hasExtension));
}
