import { useEffect } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatErrorMessage } from '../ui/error-texts.ts';

/** Shows the failure of a read, once for each time it failed. */
export function useFailureAlert(error: Error | null): void {
  const { showAlert } = useAlertContext();
  useEffect(() => {
    if (error) showAlert(formatErrorMessage(error), 'error');
  }, [error, showAlert]);
}
