import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { currentRoute } from '../core/form.ts';

/**
 * Leads every step through the history away from the page to `redirectTo`, as long as the page stands at
 * `restrictPath`. Stepping back to the start steps would make a second meeting.
 */
export function useRestrictedBackNavigation(restrictPath: string, redirectTo: string): void {
  const navigate = useNavigate();
  useEffect(() => {
    if (currentRoute().split('?')[0] !== restrictPath) return;
    const redirect = () => navigate(redirectTo, { replace: true });
    // Before the router hears of the step and opens the page that it leads to.
    window.addEventListener('popstate', redirect, { capture: true });
    return () => window.removeEventListener('popstate', redirect, { capture: true });
  }, [restrictPath, redirectTo, navigate]);
}
