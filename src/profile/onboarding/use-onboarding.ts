import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { accountDetailsQuery } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import { usePermissions } from '../../core/permissions.tsx';
import type { Account } from '../../core/records.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import {
  calculateOnboardingProgress,
  extensionQuery,
  type OnboardingCompletion,
  type OnboardingStepKey,
  onboardingStatusQuery,
  onboardingStepsFor,
  transformOnboardingStatus,
  useExtensionStatus,
  useOnboardingCompletion,
} from '../onboarding-status.ts';
import { useSetOnboardingRequested } from './onboarding-requested.ts';

export type OnboardingStepStatus = 'completed' | 'current' | 'skipped' | 'default';

/** The first open step after `after` or, without it, of all. Earlier steps are not offered again. */
export function findNextStep(
  steps: { key: OnboardingStepKey }[],
  completion: OnboardingCompletion | undefined,
  after?: OnboardingStepKey,
): OnboardingStepKey | undefined {
  const start = steps.findIndex(({ key }) => key === after) + 1;
  return steps.slice(start).find(({ key }) => !completion?.[key])?.key;
}

/**
 * State and actions of the onboarding. The current step is part of the address, so that consent pages lead
 * back to it.
 */
export function useOnboarding(account: Account, teamId: string) {
  const [query, setQuery] = useSearchParams();
  const { hasScope } = usePermissions();
  const steps = onboardingStepsFor(hasScope);
  const step = steps.find(({ key }) => key === query.get('step'))?.key;
  const { completion, isKnown, isLoadingError, refetch } = useOnboardingCompletion(account, teamId);
  const { refetch: detectAgain } = useExtensionStatus();
  const [skipped, setSkipped] = useState<Partial<OnboardingCompletion>>({});
  const { mutate: setRequested } = useSetOnboardingRequested();
  const navigate = useNavigate();
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();

  const setStep = (key: OnboardingStepKey) => setQuery({ step: key }, { replace: true });
  const handleSkipOnboarding = () =>
    void setRequested({ teamId, accountId: account.$id, onboardingRequested: false });

  /**
   * The latest completion. Data that a step has just changed is in the cache already, but not yet in this
   * rendering.
   */
  const readCompletion = () =>
    transformOnboardingStatus(
      hasScope,
      queryClient.getQueryData(onboardingStatusQuery(teamId, account.$id).queryKey),
      queryClient.getQueryData(accountDetailsQuery().queryKey)?.data.account?.prefs,
      queryClient.getQueryData(extensionQuery.queryKey),
    );
  const goOn = (after?: OnboardingStepKey) => {
    const latest = readCompletion();
    const next = findNextStep(steps, latest, after);
    if (next) return setStep(next);
    if (latest && calculateOnboardingProgress(latest) === 100) {
      showAlert('You have completed your onboarding!', 'success');
      handleSkipOnboarding();
    }
    navigate(appRoutes.dashboard);
  };

  const enter = useEffectEvent(() => goOn());
  const isEntering = !step && isKnown;
  useEffect(() => {
    if (isEntering) enter();
  }, [isEntering]);

  const shownStep = useRef<OnboardingStepKey>(undefined);
  useEffect(() => {
    shownStep.current = step;
    return () => {
      shownStep.current = undefined;
    };
  }, [step]);
  const leaveStep = (isSkipped: boolean) => {
    // A step's request may end after the member has moved on to another one.
    if (!step || shownStep.current !== step) return;
    setSkipped({ ...skipped, [step]: isSkipped });
    goOn(step);
  };
  const getOnboardingStepStatus = (key: OnboardingStepKey): OnboardingStepStatus => {
    if (completion?.[key]) return 'completed';
    if (key === step) return 'current';
    return skipped[key] ? 'skipped' : 'default';
  };
  return {
    steps,
    step,
    setStep,
    getOnboardingStepStatus,
    /** Percentage of completed steps; undefined while unknown. */
    progress: completion && calculateOnboardingProgress(completion),
    isLoadingError,
    refetch,
    /** Checks again whether the browser extension answers. */
    detectExtension: async () => (await detectAgain()).data === true,
    skipStep: () => leaveStep(true),
    completeStep: () => leaveStep(false),
    handleSkipOnboarding,
  };
}
