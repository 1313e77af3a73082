import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { useNavigate, useSearchParams } from 'react-router';
import { accountDetailsQuery } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import type { Account } from '../../core/records.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import {
  calculateOnboardingProgress,
  extensionQuery,
  ONBOARDING_STEPS,
  type OnboardingCompletion,
  type OnboardingStepKey,
  onboardingStatusQuery,
  transformOnboardingStatus,
  useExtensionStatus,
  useOnboardingCompletion,
} from '../onboarding-status.ts';
import { useSetOnboardingRequested } from './onboarding-requested.ts';

export type OnboardingStepStatus = 'completed' | 'current' | 'skipped' | 'default';

/** The first step behind `after` that isn't done, or the first of all. Earlier ones are not looked at again. */
export function findNextStep(
  completion: OnboardingCompletion | undefined,
  after?: OnboardingStepKey,
): OnboardingStepKey | undefined {
  const start = ONBOARDING_STEPS.findIndex(({ key }) => key === after) + 1;
  return ONBOARDING_STEPS.slice(start).find(({ key }) => !completion?.[key])?.key;
}

/** Leads through the steps. The one on screen stands in the address, so that a consent page leads back to it. */
export function useOnboarding(account: Account, teamId: string) {
  const [query, setQuery] = useSearchParams();
  const step = ONBOARDING_STEPS.find(({ key }) => key === query.get('step'))?.key;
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

  /** What a step has just changed was read again, but this screen not drawn yet. */
  const readCompletion = () =>
    transformOnboardingStatus(
      queryClient.getQueryData(onboardingStatusQuery(teamId, account.$id).queryKey),
      queryClient.getQueryData(accountDetailsQuery().queryKey)?.data.account?.prefs,
      queryClient.getQueryData(extensionQuery.queryKey),
    );
  const goOn = (after?: OnboardingStepKey) => {
    const latest = readCompletion();
    const next = findNextStep(latest, after);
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
    // What a step waited for may come when the member has gone elsewhere.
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
    step,
    setStep,
    getOnboardingStepStatus,
    /** Undefined while it isn't known. */
    progress: completion && calculateOnboardingProgress(completion),
    isLoadingError,
    refetch,
    /** Whether the browser extension answers by now. */
    detectExtension: async () => (await detectAgain()).data === true,
    skipStep: () => leaveStep(true),
    completeStep: () => leaveStep(false),
    handleSkipOnboarding,
  };
}
