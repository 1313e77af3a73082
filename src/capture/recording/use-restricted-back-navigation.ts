import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { currentPath } from '../../core/desktop-form.ts';
import { guardHistory } from '../../ui/typed-text/history-guard.ts';

/**
 * Leads every step through the history away from the page to `redirectTo`, as long as the page stands at
 * `restrictPath`. Stepping back to the start steps would make a second meeting.
 */
export function useRestrictedBackNavigation(restrictPath: string, redirectTo: string): void {
  const navigate = useNavigate();
  useEffect(() => {
    if (currentPath() !== restrictPath) return;
    // An ended session leads to the sign-in page by a new address.
    return guardHistory(() => navigate(redirectTo, { replace: true }), { onlySteps: true });
  }, [restrictPath, redirectTo, navigate]);
}
