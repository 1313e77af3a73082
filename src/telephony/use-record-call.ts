import { useState } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import { formatCallProblem, type OngoingCall, recordCall } from './calls.ts';

/** Switches the recording of a call on or off, with an alert when that fails. */
export function useRecordCall() {
  const { showAlert } = useAlertContext();
  const [isSwitching, setIsSwitching] = useState(false);
  const switchRecording = async (call: OngoingCall) => {
    if (isSwitching) return;
    setIsSwitching(true);
    try {
      await recordCall(call, !call.recording);
    } catch (error) {
      Logger.error(error);
      showAlert(formatCallProblem(error), 'error');
    } finally {
      setIsSwitching(false);
    }
  };
  return { isSwitching, switchRecording };
}
