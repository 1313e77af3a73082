import { useEffect } from 'react';
import { useSessionRefusal } from '../core/api/client.ts';
import { appRoutes } from '../core/app-routes.ts';
import { openRoute } from '../core/desktop-form.ts';
import { useIsWorkOngoing } from '../core/ongoing-work.ts';
import { ACCESS_TOKEN } from '../core/session.ts';
import { findSignedInAccount } from '../sign-in/sessions.ts';
import { useAlertContext } from '../ui/alerts.tsx';

const SESSION_ENDED =
  'You have been signed out, but your recording goes on. Please sign in again in another tab to save it.';

/**
 * Leaves the page when another window signs out or signs somebody else in, since all windows share one
 * session. A recording or call goes on to its end first.
 */
export function useFollowSession(accountId: string | undefined): void {
  const isWorkOngoing = useIsWorkOngoing();
  const { showAlert } = useAlertContext();
  const isRefused = useSessionRefusal(({ isWaiting }) => isWaiting);
  useEffect(() => {
    if (isRefused) showAlert(SESSION_ENDED, 'warning');
  }, [isRefused, showAlert]);

  useEffect(() => {
    if (!accountId || isWorkOngoing) return;
    const follow = () => {
      const current = findSignedInAccount();
      if (current === accountId) return;
      sessionStorage.clear();
      openRoute(current ? appRoutes.dashboard : appRoutes.login);
    };
    const hear = ({ key }: StorageEvent) => {
      if (key === ACCESS_TOKEN || key === null) follow();
    };
    // The browser's Back may restore a page as it was when it was left.
    const wake = ({ persisted }: PageTransitionEvent) => {
      if (persisted) follow();
    };
    // The session may have changed while something was recording.
    follow();
    window.addEventListener('storage', hear);
    window.addEventListener('pageshow', wake);
    return () => {
      window.removeEventListener('storage', hear);
      window.removeEventListener('pageshow', wake);
    };
  }, [accountId, isWorkOngoing]);
}
