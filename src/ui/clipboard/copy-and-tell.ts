import { useCallback } from 'react';
import { useAlertContext } from '../alerts.tsx';
import { useCopyToClipboard } from './clipboard.ts';

/** Copies HTML together with its plain text, and shows an alert with the result. */
export function useCopyAndTell() {
  const { showAlert } = useAlertContext();
  const [, , copyText] = useCopyToClipboard();
  return useCallback(
    async (html: string, plainText: string) => {
      if (await copyText({ html, plainText })) showAlert('Copied to clipboard', 'success');
      else showAlert('Failed to copy to clipboard', 'error');
    },
    [copyText, showAlert],
  );
}
