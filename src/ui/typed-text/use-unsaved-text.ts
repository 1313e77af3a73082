import { useEffect } from 'react';
import { useAlertContext } from '../alerts.tsx';
import { useHeldText } from './held-text.ts';
import { holdPage } from './history-guard.ts';
import { guardPage } from './page-guard.ts';

/** Whether a click opens another page in this window. */
function leavesPage({ target, ctrlKey, metaKey, shiftKey }: MouseEvent): boolean {
  const link = target instanceof Element ? target.closest('a') : null;
  return Boolean(link?.href) && link?.target !== '_blank' && !ctrlKey && !metaKey && !shiftKey;
}

/** Keeps the page open while it has unsaved text: links and steps back only show an alert with the reason. */
export function useStay(isUnsaved: boolean): void {
  const { showAlert } = useAlertContext();
  useEffect(() => {
    if (!isUnsaved) return;
    const explain = () => showAlert('Please save or cancel first. What you typed would be lost.', 'warning');
    const release = holdPage(explain);
    const stopLink = (event: MouseEvent) => {
      if (!leavesPage(event)) return;
      event.preventDefault();
      event.stopPropagation();
      explain();
    };
    document.addEventListener('click', stopLink, { capture: true });
    return () => {
      release();
      document.removeEventListener('click', stopLink, { capture: true });
    };
  }, [isUnsaved, showAlert]);
}

/** Keeps unsaved text from being lost with its page, however that is left. */
export function useUnsavedText(isUnsaved: boolean): void {
  useHeldText(isUnsaved);
  useStay(isUnsaved);
  useEffect(() => (isUnsaved ? guardPage() : undefined), [isUnsaved]);
}
