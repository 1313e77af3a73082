import { useEffect } from 'react';
import { useSessionRefusal } from '../core/api/client.ts';
import { appRoutes } from '../core/app-routes.ts';
import { openRoute } from '../core/desktop-form.ts';
import { useIsWorkOngoing } from '../core/ongoing-work.ts';
import { queryClient } from '../core/query-client.ts';
import { findSignedInAccount, getAccessToken, onAccessToken } from '../core/session.ts';
import { answerSignIn, askToSignInAgain, isSignedInAgain, useIsSignInDue } from '../core/sign-in-again.ts';
import { isTalking, useCalls } from '../telephony/calls.ts';
import { showNotice } from '../ui/notices.ts';
import { isPageNeeded } from '../ui/typed-text/page-guard.ts';

const SESSION_ENDED =
  'You have been signed out, but your recording goes on. Please sign in again to save it.';

/** Lets the page go on with what it was about, now that its member has signed in again. */
function goOn(): void {
  if (!isSignedInAgain(getAccessToken())) return;
  answerSignIn(true);
  void queryClient.invalidateQueries(undefined, { cancelRefetch: false });
}

/** Offers the sign-in while a recording goes on without a session. Phone calls end with it. */
function useSignInOffer(): void {
  const isRefused = useSessionRefusal(({ isWaiting }) => isWaiting);
  const isSignInDue = useIsSignInDue();
  const isCalling = useCalls((calls) => calls.some(isTalking));
  const isOffered = isRefused && !isSignInDue && !isCalling;
  useEffect(() => {
    if (!isOffered) return;
    const signIn = () => void askToSignInAgain(getAccessToken());
    return showNotice({
      message: SESSION_ENDED,
      severity: 'warning',
      action: { label: 'Sign In', onClick: signIn },
    });
  }, [isOffered]);
}

/**
 * Leaves the page when another window signs out or signs somebody else in, since all windows share one
 * session. A recording or call goes on to its end first, and unsaved words wait for their member to sign in again.
 */
export function useFollowSession(accountId: string | undefined): void {
  const isWorkOngoing = useIsWorkOngoing();
  useSignInOffer();
  useEffect(() => () => answerSignIn(false), []);
  useEffect(() => {
    if (!accountId) return;
    const follow = () => {
      const current = findSignedInAccount();
      useSessionRefusal.setState({ isWaiting: isWorkOngoing && current !== accountId });
      if (current === accountId) return goOn();
      if (isWorkOngoing) return;
      if (isPageNeeded()) return void askToSignInAgain();
      openRoute(current ? appRoutes.dashboard : appRoutes.login);
    };
    // The browser's Back may restore a page as it was when it was left.
    const wake = ({ persisted }: PageTransitionEvent) => {
      if (persisted) follow();
    };
    // The session may have changed while something was recording.
    follow();
    const stopListening = onAccessToken(follow);
    window.addEventListener('pageshow', wake);
    return () => {
      stopListening();
      window.removeEventListener('pageshow', wake);
    };
  }, [accountId, isWorkOngoing]);
}
