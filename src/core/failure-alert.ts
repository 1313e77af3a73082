import { useEffect } from 'react';
import { useAlertContext } from './alerts.tsx';
import { formatErrorMessage } from './api/errors.ts';

/** Shows the failure of a read, once for each time it failed. */
export function useFailureAlert(error: Error | null): void {
  const { showAlert } = useAlertContext();
  useEffect(() => {
    if (error) showAlert(formatErrorMessage(error), 'error');
  }, [error, showAlert]);
}
