import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { type ApiResponse, instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { Account } from '../core/records.ts';
import { settings } from '../core/settings.ts';
import { onboardingStatusKey } from '../core/shared-query-keys.ts';

/** A member's progress in setting up a team; absent flags count as false. */
export interface OnboardingStatus {
  onboardingRequested?: boolean;
  onboardingPhoneNumberConnected?: boolean;
  onboardingVoipConnected?: boolean;
  onboardingAtsConnected?: boolean;
  onboardingCalendarConnected?: boolean;
}

const ALL_STEPS = [
  { step: 1, key: 'onboardingPasswordReset', title: 'Set Your Password' },
  { step: 2, key: 'onboardingRegionAndPhoneNumberConnected', title: 'Set Your Region & Phone Number' },
  { step: 3, key: 'onboardingTolvExtensionInstalled', title: "Install Noterra's Browser Extension" },
  { step: 4, key: 'onboardingVoipConnected', title: 'Connect Your Calling System' },
  { step: 5, key: 'onboardingAtsConnected', title: 'Connect Your ATS' },
  { step: 6, key: 'onboardingCalendarConnected', title: 'Connect Your Calendar' },
] as const;

export type OnboardingStepKey = (typeof ALL_STEPS)[number]['key'];

/** The steps of the onboarding. An installation without a browser extension has none to install. */
export const ONBOARDING_STEPS = ALL_STEPS.filter(
  ({ key }) => key !== 'onboardingTolvExtensionInstalled' || settings.extensionId,
);

export type OnboardingCompletion = Record<OnboardingStepKey, boolean>;

async function getOnboardingStatus({ teamId, accountId }: { teamId: string; accountId: string }) {
  const path = endpoints.v1.teams.members.preferences.getOnboardingPreferences(teamId, accountId);
  return (await instance.get<ApiResponse<OnboardingStatus>>(path)).data.data;
}

export const onboardingStatusQuery = (teamId?: string, accountId?: string) =>
  queryOptions({
    queryKey: [...onboardingStatusKey(teamId), accountId],
    queryFn: teamId && accountId ? () => getOnboardingStatus({ teamId, accountId }) : skipToken,
  });

export const useGetOnboardingStatus = (teamId?: string, accountId?: string) =>
  useQuery(onboardingStatusQuery(teamId, accountId));

/** Whether the browser extension is installed. If so, one of its own files can be read. */
async function detectExtension(): Promise<boolean> {
  if (!settings.extensionId) return false;
  try {
    const answer = await fetch(`chrome-extension://${settings.extensionId}/assets/ping.txt`, {
      cache: 'no-store',
    });
    return (await answer.text()) === 'ok';
  } catch (error) {
    console.error('The browser extension was not found:', error);
    return false;
  }
}

export const extensionQuery = queryOptions({
  queryKey: ['extension-status'],
  queryFn: detectExtension,
  gcTime: 0,
});

export const useExtensionStatus = () => useQuery(extensionQuery);

/** Completed onboarding steps; undefined until the service has answered. */
export function transformOnboardingStatus(
  status?: OnboardingStatus,
  prefs?: Account['prefs'],
  hasExtension = false,
): OnboardingCompletion | undefined {
  return (
    status &&
    prefs && {
      onboardingPasswordReset: Boolean(prefs.onboardingPasswordReset),
      onboardingRegionAndPhoneNumberConnected: Boolean(
        prefs.onboardingRegionSet && status.onboardingPhoneNumberConnected,
      ),
      onboardingTolvExtensionInstalled: hasExtension,
      onboardingVoipConnected: Boolean(status.onboardingVoipConnected),
      onboardingAtsConnected: Boolean(status.onboardingAtsConnected),
      onboardingCalendarConnected: Boolean(status.onboardingCalendarConnected),
    }
  );
}

/** Share of completed steps in whole percent. */
export function calculateOnboardingProgress(completion: OnboardingCompletion): number {
  const done = ONBOARDING_STEPS.filter(({ key }) => completion[key]).length;
  return Math.round((done / ONBOARDING_STEPS.length) * 100);
}

/** The member's completed steps in the team, read again for each screen that shows them. */
export function useOnboardingCompletion({ $id, prefs }: Account, teamId?: string) {
  const status = useQuery({ ...onboardingStatusQuery(teamId, $id), refetchOnMount: 'always' });
  const extension = useExtensionStatus();
  return {
    completion: transformOnboardingStatus(status.data, prefs, extension.data),
    /** Whether both the service and the browser have answered. */
    isKnown: status.data !== undefined && extension.isFetched,
    isLoadingError: status.isLoadingError,
    refetch: status.refetch,
  };
}
