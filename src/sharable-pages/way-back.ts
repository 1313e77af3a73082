import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate } from 'react-router';

/** State with which a meeting's page shows its submittals. */
interface MeetingState {
  /** Submittal that is to be in sight; empty for the latest one. */
  submittalId: string;
}

/** Submittal that the member has edited, viewed or published before this page of its meeting. */
export const useShownSubmittal = () => (useLocation().state as MeetingState | null)?.submittalId;

interface SubmittalState {
  isFromMeeting: true;
}

/** Opens a submittal's page from that of its meeting. A step back leads to the meeting's submittals again. */
export function useOpenSubmittal() {
  const navigate = useNavigate();
  const meetingPage = useLocation();
  return (address: string, submittalId = '') => {
    navigate(meetingPage, { replace: true, state: { submittalId } satisfies MeetingState });
    navigate(address, { state: { isFromMeeting: true } satisfies SubmittalState });
  };
}

/** Returns from a submittal's page to that of its meeting, and leaves no form behind to which a step back could lead. */
export function useReturnToMeeting(meetingAddress: string) {
  const navigate = useNavigate();
  const state = useLocation().state as SubmittalState | null;
  const [submittalId, leave] = useState<string>();
  const isLeaving = submittalId !== undefined;
  const goBack = useEffectEvent(() => {
    if (state?.isFromMeeting) navigate(-1);
    else navigate(meetingAddress, { replace: true, state: { submittalId } });
  });
  // Once the page knows that it is being left: its unsaved text would hold it.
  useEffect(() => {
    if (isLeaving) goBack();
  }, [isLeaving]);
  return { isLeaving, leave };
}
