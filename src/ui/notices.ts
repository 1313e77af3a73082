import { create } from 'zustand';
import type { AlertSeverity, OptionalAlertAction } from './alerts.tsx';

interface Notice {
  message: string;
  severity: AlertSeverity;
  action: OptionalAlertAction;
}

/** The alert that doesn't go by itself, since its action may be wanted later. */
export const useNotice = create<{ notice?: Notice }>()(() => ({}));

/** Shows an alert until it is closed or the returned function is called. Later alerts cover it for their time. */
export function showNotice(notice: Notice): () => void {
  useNotice.setState({ notice });
  return () => {
    if (useNotice.getState().notice === notice) closeNotice();
  };
}

export const closeNotice = () => useNotice.setState({}, true);
