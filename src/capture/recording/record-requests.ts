import { useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useNavigate } from 'react-router';
import { appRoutes } from '../../core/app-routes.ts';
import { subscribeToRecordRequests } from '../../core/desktop-bridge.ts';
import { currentPath } from '../../core/desktop-form.ts';
import { atLogout } from '../../core/logout.ts';
import { PERMISSION_TOOLTIP, readScopes } from '../../core/permissions.tsx';
import { hasScopeWithHierarchy } from '../../core/scopes.ts';
import { useTeamStore } from '../../core/selected-team.ts';
import { desktopPreferencesActions, store } from '../../core/store.ts';
import { useTeamsContext } from '../../core/teams.tsx';
import { CREATE_MEETING_KEY } from '../../meetings/meetings.ts';
import { isTalking, useCalls } from '../../telephony/calls.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { forgetKeptText, keepUnsavedText } from '../../ui/typed-text/kept-text.ts';
import { isStartGoingOn } from '../start/start-request.ts';
import { findFed, useHeldMeetings } from './held-state.ts';
import { getActiveSource } from './meeting-sources.ts';

/** Time between a request and its recording, in which another press means the same request. */
const MOMENT_MS = 10_000;

atLogout(forgetKeptText);

/** Address of the live page of the meeting that is being recorded or held on the phone, if there is one. */
async function findRunningMeeting(): Promise<string | undefined> {
  const fed = findFed(useHeldMeetings.getState());
  // A call goes on whether or not its meeting's page was ever opened.
  const { teamId, meetingId } = fed ?? useCalls.getState().findLast(isTalking) ?? {};
  if (!teamId || !meetingId) return undefined;
  // Only the service knows whether a source that runs outside this window has ended.
  if (fed?.source !== 'local' && !callOf(meetingId)(useCalls.getState())) {
    const running = await getActiveSource(teamId, meetingId).catch(() => undefined);
    if (running !== undefined && !running?.sourceId) return undefined;
  }
  return appRoutes.meeting(teamId, meetingId);
}

/**
 * Opens the start steps when the desktop shell asks for a recording. While one is running, its meeting opens
 * instead.
 */
export function useRecordRequests(): void {
  const hasTeam = useTeamStore(({ selectedTeam }) => selectedTeam !== null);
  const { isInitialized, teams } = useTeamsContext();
  // Members without a team are led on too, since the start page says why there is no meeting.
  const isReady = hasTeam || (isInitialized && teams.length === 0);
  const navigate = useNavigate();
  const queryClient = useQueryClient();
  const { showAlert } = useAlertContext();
  const answeredAt = useRef(Number.NEGATIVE_INFINITY);

  useEffect(() => {
    if (!isReady) return;
    const isBeingAnswered = () =>
      store.getState().desktopPreferences.autoStartRecording &&
      isStartGoingOn() &&
      (performance.now() - answeredAt.current < MOMENT_MS ||
        queryClient.isMutating({ mutationKey: CREATE_MEETING_KEY }) > 0);

    return subscribeToRecordRequests(async () => {
      const runningMeeting = await findRunningMeeting();
      if (runningMeeting) {
        if (currentPath() === runningMeeting) return;
        keepUnsavedText();
        navigate(runningMeeting);
        return;
      }
      if (isBeingAnswered()) return;
      const teamId = useTeamStore.getState().selectedTeam?.$id;
      if (teamId && !hasScopeWithHierarchy(readScopes(teamId), 'meetings.edit')) {
        return showAlert(PERMISSION_TOOLTIP, 'warning');
      }
      answeredAt.current = performance.now();
      keepUnsavedText();
      store.dispatch(desktopPreferencesActions.setAutoStartRecording(true));
      navigate(`${appRoutes.startMeeting}?`);
    });
  }, [isReady, navigate, queryClient, showAlert]);
}
