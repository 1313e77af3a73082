import { Button } from '@mui/material';
import { useEffect } from 'react';
import { useNavigate } from 'react-router';
import { findMicrophoneProblem } from '../audio/streams.ts';
import { appRoutes } from '../core/app-routes.ts';
import { knowldgeHubUrls } from '../core/help-center.ts';
import { readScopes } from '../core/permissions.tsx';
import { hasScopeWithHierarchy } from '../core/scopes.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { Logger } from '../ui/logger.ts';
import { ignoreSecondPress } from '../ui/second-press.ts';
import { keepUnsavedText } from '../ui/typed-text/kept-text.ts';
import { hangUp, type OngoingCall } from './calls.ts';
import { MAIN_BUTTON } from './use-call-key.ts';
import { useRecordCall } from './use-record-call.ts';

/** Buttons of a call that rings. */
export function RingingActions({ call: { line } }: { call: OngoingCall }) {
  const { showAlert } = useAlertContext();
  // The second press would end the call that the first one has accepted.
  useEffect(() => ignoreSecondPress, []);
  const accept = async () => {
    // Without the microphone the call rings on, so that the member can still allow it.
    const problem = await findMicrophoneProblem();
    if (problem) showAlert(problem, 'error');
    else line.accept?.();
  };
  return (
    <>
      <Button
        variant="outlined"
        color="error"
        startIcon={<AppIcon icon="ic:outline-call-end" />}
        aria-label="Ignore call"
        onClick={line.hangUp}
      >
        Ignore
      </Button>
      <Button
        variant="contained"
        color="success"
        startIcon={<AppIcon icon="ic:outline-phone" />}
        aria-label="Accept call"
        {...MAIN_BUTTON}
        onClick={accept}
      >
        Accept
      </Button>
    </>
  );
}

/** Buttons of a call that was placed or accepted. */
export function CallActions({ call }: { call: OngoingCall }) {
  const navigate = useNavigate();
  // The second press would fall on what lies below the window.
  useEffect(() => ignoreSecondPress, []);
  const { isSwitching, switchRecording } = useRecordCall();
  const { teamId, meetingId, loadingMeeting, recording, callStatus } = call;
  const hasMeeting = Boolean(meetingId) || loadingMeeting;
  // Members who may hold no meetings are called, too.
  const mayOpen = hasScopeWithHierarchy(readScopes(teamId), 'meetings.edit');
  const open = () => {
    if (!teamId || !meetingId) return;
    keepUnsavedText();
    navigate(appRoutes.meeting(teamId, meetingId));
  };
  return (
    <>
      <Button
        variant="contained-icon"
        color="error"
        aria-label="End call"
        {...MAIN_BUTTON}
        onClick={() => hangUp(call).catch(Logger.error)}
      >
        <AppIcon icon="ic:outline-call-end" />
      </Button>
      {hasMeeting && (
        <LoadingButton
          variant="outlined"
          color="grey"
          loading={isSwitching}
          disabled={isSwitching || !meetingId || callStatus !== 'in-progress'}
          startIcon={
            <AppIcon icon={recording ? 'material-symbols:pause' : 'material-symbols:fiber-manual-record'} />
          }
          aria-label={recording ? 'Pause call' : 'Record call'}
          onClick={() => switchRecording(call)}
        >
          {recording ? 'Pause' : 'Record'}
        </LoadingButton>
      )}
      {hasMeeting && mayOpen && (
        <LoadingButton
          variant="outlined"
          color="grey"
          loading={loadingMeeting}
          disabled={loadingMeeting}
          startIcon={<AppIcon icon="material-symbols:open-in-new" />}
          onClick={open}
        >
          Open Call
        </LoadingButton>
      )}
      {!hasMeeting && callStatus === 'in-progress' && knowldgeHubUrls.knowledgeHub && (
        <Button
          variant="outlined"
          color="grey"
          startIcon={<AppIcon icon="material-symbols:open-in-new" />}
          href={knowldgeHubUrls.knowledgeHub}
          target="_blank"
          rel="noopener noreferrer"
        >
          Contact Support
        </Button>
      )}
    </>
  );
}
