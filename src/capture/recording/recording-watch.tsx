import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { appRoutes } from '../../core/app-routes.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { heldMeeting } from './held-meeting.ts';
import { findRecorded, isPageOf, useHeldMeetings, useShownBar } from './held-state.ts';
import { recordMeeting } from './record-meeting.ts';
import { RecordingBar } from './recording-bar.tsx';

/**
 * Looks after a recording from above all pages. It goes on after a reload, whether or not its page can be drawn. It ends when its
 * member goes to another address, and not when its page, or a part of that, goes for any other reason: a bar of its own shows and
 * stops it then.
 */
export function RecordingWatch() {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { showAlert } = useAlertContext();
  const recorded = useHeldMeetings(useShallow(findRecorded));
  const isBarShown = useShownBar(({ isShown }) => isShown);
  const goOn = useEffectEvent(() => {
    const held = recorded && heldMeeting(recorded, showAlert);
    if (held?.isInterrupted) void recordMeeting(held, true);
  });
  useEffect(() => goOn(), []);
  const isLeft = recorded !== undefined && !isPageOf(recorded, pathname);
  const leave = useEffectEvent(() => {
    if (!recorded) return;
    const { teamId, meetingId } = recorded;
    const goBack = () => navigate(appRoutes.meeting(teamId, meetingId));
    const reason = 'The recording has ended, since you left the meeting.';
    const action = { label: 'Go Back', onClick: goBack };
    void heldMeeting(recorded, showAlert).endAndTell('another address', reason, action);
  });
  useEffect(() => {
    if (isLeft) leave();
  }, [isLeft]);
  return recorded && !isLeft && !isBarShown ? <RecordingBar ids={recorded} /> : null;
}
