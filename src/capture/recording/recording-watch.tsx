import { useEffect, useEffectEvent } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { useShallow } from 'zustand/react/shallow';
import { appRoutes } from '../../core/app-routes.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { lazyPart } from '../../ui/lazy-part.tsx';
import { findRecorded, isPageOf, useHeldMeetings, useShownBar } from './held-state.ts';

const loadBar = async () => (await import('./recording-bar.tsx')).RecordingBar;
const RecordingBar = lazyPart(loadBar, 'The recording');

/**
 * Looks after a recording from above all pages. It ends when its member goes to another address, and not when its page, or a part
 * of that, goes for any other reason: a bar of its own shows and stops it then.
 */
export function RecordingWatch() {
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const { showAlert } = useAlertContext();
  const recorded = useHeldMeetings(useShallow(findRecorded));
  const isBarShown = useShownBar(({ isShown }) => isShown);
  const isLeft = recorded !== undefined && !isPageOf(recorded, pathname);
  const leave = useEffectEvent(async () => {
    if (!recorded) return;
    // Its code is there: it records.
    const { heldMeeting } = await import('./held-meeting.ts');
    const { teamId, meetingId } = recorded;
    const goBack = () => navigate(appRoutes.meeting(teamId, meetingId));
    const reason = 'The recording has ended, since you left the meeting.';
    const action = { label: 'Go Back', onClick: goBack };
    await heldMeeting(recorded, showAlert).endAndTell('another address', reason, action);
  });
  useEffect(() => {
    if (isLeft) void leave();
  }, [isLeft]);
  return recorded && !isLeft && !isBarShown ? <RecordingBar ids={recorded} waiting={null} /> : null;
}
