import { Box } from '@mui/material';
import { QueryErrorResetBoundary, useQueryClient, useQueryErrorResetBoundary } from '@tanstack/react-query';
import { Suspense, useCallback, useEffect } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { Outlet, useLocation, useNavigate } from 'react-router';
import { findFed, useHeldMeetings } from '../capture/recording/held-state.ts';
import { useRecordRequests } from '../capture/recording/record-requests.ts';
import { deleteCurrentSession, useAccountContext } from '../core/account.tsx';
import { appPaths } from '../core/app-paths.ts';
import { appRoutes, exactly } from '../core/app-routes.ts';
import { ErrorFallback } from '../core/error-fallback.tsx';
import { performLogout, sendBeforeLogout } from '../core/logout.ts';
import { useIsWorkOngoing } from '../core/ongoing-work.ts';
import { PermissionsProvider } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { isSignedIn } from '../core/session.ts';
import { useIsSignInDue } from '../core/sign-in-again.ts';
import { useConsentAnswers } from '../integrations/consent-answers.ts';
import { InterruptionQuestion } from '../meetings/interruption-question.tsx';
import { useGetOnboardingStatus } from '../profile/onboarding-status.ts';
import { SignInAgain } from '../sign-in/sign-in-again.tsx';
import { CallWindow } from '../telephony/call-window.tsx';
import { isTalking, useCalls } from '../telephony/calls.ts';
import { usePhone } from '../telephony/use-phone.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Loading } from '../ui/loading.tsx';
import { useFollowSession } from './follow-session.ts';
import { NavbarLayout } from './navbar-layout.tsx';
import { PolicyConsentGate } from './policy-consent-gate.tsx';
import { TeamGate } from './team-gate.tsx';

const ONBOARDING_REDIRECTED = 'onboardingRedirected';

function useLogout(): () => Promise<void> {
  const navigate = useNavigate();
  const queryClient = useQueryClient();
  return useCallback(async () => {
    await sendBeforeLogout();
    await deleteCurrentSession().catch(() => {});
    await performLogout();
    navigate(appRoutes.login, { replace: true });
    queryClient.clear();
  }, [navigate, queryClient]);
}

/**
 * Leads to the login page when the service has no such account. The session ends first, since a stored one would lead
 * back here.
 */
function useAccountGate(): void {
  const { account } = useAccountContext();
  const navigate = useNavigate();
  const isWorkOngoing = useIsWorkOngoing();
  useEffect(() => {
    if (account !== null || isWorkOngoing) return;
    const redirect = encodeURIComponent(window.location.pathname);
    const leave = async () => {
      if (isSignedIn()) await performLogout();
      navigate(`${appRoutes.login}?redirect=${redirect}`, { replace: true });
    };
    leave();
  }, [account, isWorkOngoing, navigate]);
}

/** Leads a member to a pending onboarding, unless it was open already in this browser session. */
function useOnboardingLead(): void {
  const { account } = useAccountContext();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: status } = useGetOnboardingStatus(teamId, account?.$id);
  const { pathname } = useLocation();
  const navigate = useNavigate();
  useEffect(() => {
    if (exactly(appPaths.onboarding).test(pathname)) sessionStorage.setItem(ONBOARDING_REDIRECTED, 'true');
    if (!status?.onboardingRequested || !teamId || pathname !== appRoutes.dashboard) return;
    if (sessionStorage.getItem(ONBOARDING_REDIRECTED)) return;
    navigate(appRoutes.onboarding(teamId));
  }, [status, teamId, pathname, navigate]);
}

/** Goes on with what pages have left here when they were closed or loaded anew: recordings, and ends of meetings. */
function useUnfinishedMeetings(): void {
  const { account } = useAccountContext();
  const { showAlert } = useAlertContext();
  const accountId = account?.$id;
  useEffect(() => {
    if (!accountId) return;
    import('../capture/recording/resume-meetings.ts')
      .then(({ resumeMeetings }) => resumeMeetings(showAlert))
      .catch(console.error);
  }, [accountId, showAlert]);
}

/** Saves what this member typed during a meeting and what a closed page or an ended session has left here. */
function useUnsavedNotes(): void {
  const { account } = useAccountContext();
  const accountId = account?.$id;
  useEffect(() => {
    if (!accountId) return;
    import('../notes/typed-notes.ts').then(({ resumeNotes }) => resumeNotes(accountId)).catch(console.error);
  }, [accountId]);
}

/** Screen of the current address. If it fails, the navigation and a call stay in their places. */
function PageArea() {
  const { pathname } = useLocation();
  const { reset } = useQueryErrorResetBoundary();
  return (
    <Box sx={{ minHeight: '100%', pb: 2 }}>
      <Suspense fallback={<Loading sx={{ minHeight: '60vh' }} />}>
        <ErrorBoundary FallbackComponent={ErrorFallback} onReset={reset} resetKeys={[pathname]}>
          <TeamGate>
            <Outlet />
          </TeamGate>
        </ErrorBoundary>
      </Suspense>
      <PolicyConsentGate />
    </Box>
  );
}

/** Frame of every signed-in screen. */
export function DashboardLayout() {
  const { account } = useAccountContext();
  const { pathname } = useLocation();
  const logout = useLogout();
  useAccountGate();
  useFollowSession(account?.$id);
  useOnboardingLead();
  useRecordRequests();
  useConsentAnswers();
  useUnfinishedMeetings();
  useUnsavedNotes();
  const isFeeding = useHeldMeetings((meetings) => findFed(meetings) !== undefined);
  const isOnCall = useCalls((calls) => calls.some(isTalking));
  // A bot goes on feeding its meeting after the page was left, and needs nobody then.
  const isHoldingMeeting = useIsWorkOngoing() && (isFeeding || isOnCall);
  // Nobody could take a call behind the sign-in.
  const isHidden = useIsSignInDue() && !isHoldingMeeting;
  usePhone(isHidden ? null : account);

  if (!account) return null;
  return (
    <SignInAgain account={account} mayWait={isHoldingMeeting}>
      <QueryErrorResetBoundary>
        {({ reset }) => (
          <ErrorBoundary FallbackComponent={ErrorFallback} onReset={reset} resetKeys={[pathname]}>
            <PermissionsProvider>
              <NavbarLayout account={account} onLogout={logout}>
                <PageArea />
                <CallWindow />
                <InterruptionQuestion />
              </NavbarLayout>
            </PermissionsProvider>
          </ErrorBoundary>
        )}
      </QueryErrorResetBoundary>
    </SignInAgain>
  );
}
