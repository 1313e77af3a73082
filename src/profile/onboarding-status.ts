import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { usePermissions } from '../core/permissions.tsx';
import type { Account } from '../core/records.ts';
import type { Scope } from '../core/scope-catalogue.ts';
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

const ADD_NUMBER: Scope = 'settings:member.edit';
const CONNECT: Scope = 'integrations.edit';

const ALL_STEPS = [
  { step: 1, key: 'onboardingPasswordReset', title: 'Set Your Password' },
  { step: 2, key: 'onboardingRegionAndPhoneNumberConnected', title: 'Set Your Region & Phone Number' },
  { step: 3, key: 'onboardingTolvExtensionInstalled', title: "Install Noterra's Browser Extension" },
  { step: 4, key: 'onboardingVoipConnected', title: 'Connect Your Calling System', scope: CONNECT },
  { step: 5, key: 'onboardingAtsConnected', title: 'Connect Your ATS', scope: CONNECT },
  { step: 6, key: 'onboardingCalendarConnected', title: 'Connect Your Calendar', scope: CONNECT },
] as const satisfies { step: number; key: string; title: string; scope?: Scope }[];

export type OnboardingStepKey = (typeof ALL_STEPS)[number]['key'];

/** The steps of the onboarding. An installation without a browser extension has none to install. */
const ONBOARDING_STEPS = ALL_STEPS.filter(
  ({ key }) => key !== 'onboardingTolvExtensionInstalled' || settings.extensionId,
);

interface OnboardingStep {
  key: OnboardingStepKey;
  title: string;
}

/** The steps that a role allows. Without the right to add a number, only the region is asked for. */
export const onboardingStepsFor = (hasScope: (scope: Scope) => boolean): OnboardingStep[] =>
  ONBOARDING_STEPS.filter((step) => !('scope' in step) || hasScope(step.scope)).map(({ key, title }) => ({
    key,
    title:
      key === 'onboardingRegionAndPhoneNumberConnected' && !hasScope(ADD_NUMBER) ? 'Set Your Region' : title,
  }));

/** Whether each step is done that the member's role allows. */
export type OnboardingCompletion = Partial<Record<OnboardingStepKey, boolean>>;

async function getOnboardingStatus({ teamId, accountId }: { teamId: string; accountId: string }) {
  const path = endpoints.v1.teams.members.preferences.getOnboardingPreferences(teamId, accountId);
  return (await instance.get(path)).data.data;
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
  hasScope: (scope: Scope) => boolean,
  status?: OnboardingStatus,
  prefs?: Account['prefs'],
  hasExtension = false,
): OnboardingCompletion | undefined {
  if (!status || !prefs) return undefined;
  const hasNumber = status.onboardingPhoneNumberConnected || !hasScope(ADD_NUMBER);
  const done: Record<OnboardingStepKey, boolean | undefined> = {
    onboardingPasswordReset: prefs.onboardingPasswordReset,
    onboardingRegionAndPhoneNumberConnected: prefs.onboardingRegionSet && hasNumber,
    onboardingTolvExtensionInstalled: hasExtension,
    onboardingVoipConnected: status.onboardingVoipConnected,
    onboardingAtsConnected: status.onboardingAtsConnected,
    onboardingCalendarConnected: status.onboardingCalendarConnected,
  };
  return Object.fromEntries(onboardingStepsFor(hasScope).map(({ key }) => [key, Boolean(done[key])]));
}

/** Share of completed steps in whole percent. */
export function calculateOnboardingProgress(completion: OnboardingCompletion): number {
  const steps = Object.values(completion);
  return Math.round((steps.filter(Boolean).length / steps.length) * 100);
}

/** The member's completed steps in the team, read again for each screen that shows them. */
export function useOnboardingCompletion({ $id, prefs }: Account, teamId?: string) {
  const status = useQuery({ ...onboardingStatusQuery(teamId, $id), refetchOnMount: 'always' });
  const extension = useExtensionStatus();
  const { hasScope } = usePermissions();
  return {
    completion: transformOnboardingStatus(hasScope, status.data, prefs, extension.data),
    /** Whether both the service and the browser have answered. */
    isKnown: status.data !== undefined && extension.isFetched,
    isLoadingError: status.isLoadingError,
    refetch: status.refetch,
  };
}
