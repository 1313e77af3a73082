import { useCallback } from 'react';
import { useAlertContext } from '../alerts.tsx';
import { useCopyToClipboard } from './clipboard.ts';

/** Copies rich text with its plain twin, and tells whether it worked. */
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
