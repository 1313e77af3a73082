import { create } from 'zustand';
import type { AlertSeverity, OptionalAlertAction } from './alerts.tsx';

interface Notice {
  message: string;
  severity: AlertSeverity;
  action?: OptionalAlertAction;
}

/** The one alert that doesn't go by itself, since its action may be wanted later, or nobody may look now. It belongs to the page. */
export const useNotice = create<{ notice?: Notice }>()(() => ({}));

/** Shows a notice, in place of the one before, until it is closed or the returned function is called. */
export function showNotice(notice: Notice): () => void {
  useNotice.setState({ notice });
  return () => {
    if (useNotice.getState().notice === notice) closeNotice();
  };
}

export const closeNotice = () => useNotice.setState({}, true);
