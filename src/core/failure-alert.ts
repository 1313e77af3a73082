import { useEffect } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatErrorMessage } from './api/error-texts.ts';

/** Shows why a read failed, once for each failure. */
export function useFailureAlert(error: Error | null): void {
  const { showAlert } = useAlertContext();
  useEffect(() => {
    if (error) showAlert(formatErrorMessage(error), 'error');
  }, [error, showAlert]);
}
