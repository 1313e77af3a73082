import { useEffect } from 'react';
import { useAlertContext } from './alerts.tsx';
import { guardHistory } from './history-guard.ts';

/** The router numbers the pages of the history. */
const position = (): number => history.state?.idx ?? 0;

const warnBeforeLeaving = (event: BeforeUnloadEvent) => event.preventDefault();

/** Keeps the page while it holds words that would be lost with it: a step back is undone, and says why. */
export function useUnsavedText(isUnsaved: boolean): void {
  const { showAlert } = useAlertContext();
  useEffect(() => {
    if (!isUnsaved) return;
    const here = position();
    const release = guardHistory(() => {
      const way = here - position();
      // The way back here comes by as a step too.
      if (way === 0) return;
      history.go(way);
      showAlert('Please save or cancel first. What you typed would be lost.', 'warning');
    });
    addEventListener('beforeunload', warnBeforeLeaving);
    return () => {
      release();
      removeEventListener('beforeunload', warnBeforeLeaving);
    };
  }, [isUnsaved, showAlert]);
}
