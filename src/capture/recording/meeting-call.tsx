import { Box, Divider, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { CSSProperties, ReactNode } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { useStore } from 'zustand';
import { useAccountContext } from '../../core/account.tsx';
import { ServiceError } from '../../core/api/errors.ts';
import { appRoutes } from '../../core/app-routes.ts';
import { NoPermissionFallback } from '../../core/no-permission-fallback.tsx';
import { Page } from '../../core/page.tsx';
import type { MeetingDetails } from '../../meetings/meeting-details.ts';
import { useMeetingTypeChoice } from '../../meetings/meeting-type-choice.ts';
import { hasDrafts } from '../../notes/draft-store.ts';
import { finishNotes, formatNotesError, typedNotesOf } from '../../notes/typed-notes.ts';
import { UnsavedNotes } from '../../notes/unsaved-notes.tsx';
import { useAlertContext } from '../../ui/alerts.tsx';
import { formatNewIds } from '../../ui/ids.ts';
import { useIsTextHeld } from '../../ui/typed-text/held-text.ts';
import { useResizeObserver } from '../../ui/use-resize-observer.ts';
import { BottomBar } from './bottom-bar.tsx';
import { CallControl, CallControlSkeleton } from './call-control.tsx';
import { CallHeader, CallHeaderSkeleton } from './call-header.tsx';
import { CallControlEarly, useEarlyStart } from './early-start.tsx';
import { IdleTimerDialog } from './idle-timer-dialog.tsx';
import { NoteCategoriesSkeleton } from './note-categories.tsx';
import { HEADER_HEIGHT, ScriptSekeleton } from './script-tab.tsx';
import { TabControl, TabControlSkeleton } from './tab-control.tsx';
import { useMeetingCall } from './use-meeting-call.ts';
import { useRestrictedBackNavigation } from './use-restricted-back-navigation.ts';

/** The page on which a meeting is held. */
export function MeetingCall() {
  const params = useParams();
  const teamId = formatNewIds(params.teamId ?? '');
  const meetingId = formatNewIds(params.meetingId ?? '');
  return (
    <Page title="Meeting Call">
      <LiveMeeting key={meetingId} teamId={teamId} meetingId={meetingId} />
    </Page>
  );
}

/** Saves what was typed, and tells why if that fails. */
function useSaveNotes(meetingId: string): () => Promise<boolean> {
  const { showAlert } = useAlertContext();
  return async () => {
    try {
      await finishNotes(meetingId);
      return true;
    } catch (error) {
      showAlert(formatNotesError(error), 'error');
      return false;
    }
  };
}

function LiveMeeting({ teamId, meetingId }: { teamId: string; meetingId: string }) {
  const call = useMeetingCall(teamId, meetingId);
  const { details, detailsError } = call;
  const typeChoice = useMeetingTypeChoice(teamId, details?.meeting, useSaveNotes(meetingId));
  const { isEarly: isBeforeStart, startEarly } = useEarlyStart(meetingId, details?.meeting.startTime);
  const [query] = useSearchParams();
  const isTextHeld = useIsTextHeld();
  const { account } = useAccountContext();
  const { drafts } = typedNotesOf(account?.$id ?? '', teamId, meetingId);
  useRestrictedBackNavigation(appRoutes.meeting(teamId, meetingId), appRoutes.dashboard);

  // Also without access, people can stop a recording here, and copy what they typed in a dialog.
  const isFed = ['connecting', 'connected'].includes(call.callStatus);
  const mayClose = !call.isFedHere && !isTextHeld;
  const status = mayClose && detailsError instanceof ServiceError ? detailsError.status : undefined;
  // Words that were typed here just before the meeting was closed to the member stay where they are being typed.
  const hasRest = useStore(drafts.store, (state) => call.shutReason !== undefined && hasDrafts(state));
  const isShutOut = mayClose && !hasRest && (status === 403 || call.shutReason !== undefined);
  const inItsPlace = () => {
    if (call.hasLostAccess && mayClose) {
      return (
        <NoPermissionFallback
          title="Your access has ended"
          message="You no longer have access to this team. What had arrived until then stays with it."
        />
      );
    }
    // Who never could hold it has nothing here to lose.
    if (isShutOut || (!call.mayHold && !call.shutReason)) {
      return (
        <NoPermissionFallback
          title="Cannot join meeting"
          message={call.shutReason ?? "You don't have permission to access this meeting."}
        />
      );
    }
    return (status === 404 || (details && !details.meeting.$id)) && <MeetingNotFound />;
  };
  const closed = inItsPlace();
  if (closed) {
    return (
      <>
        {closed}
        <UnsavedNotes teamId={teamId} meetingId={meetingId} />
      </>
    );
  }
  if (!details || typeChoice.isLoading) return <LiveMeetingSkeleton />;

  const { meeting } = details;
  // A recording can be seen and stopped also before the planned start.
  const isEarly = isBeforeStart && !isFed;
  const isRecording = call.recordingState === 'recording';
  // Only the words that are still being typed have kept the page.
  const isShut = !call.isFedHere && call.shutReason !== undefined;
  return (
    <LiveLayout
      header={
        <CallHeader
          details={details}
          isRecording={isRecording}
          isBotWaiting={call.callSource === 'bots' && call.sourceStatus === 'waitingRoom'}
          isEarly={isEarly}
          typeSelector={typeChoice.selector}
        />
      }
      body={<Panes details={details} isChanging={typeChoice.selector.isSaving} />}
      bar={
        isShut ? (
          <BottomBar>
            <Typography role="status" sx={{ px: 1, py: 1 }}>
              {call.shutReason} Nothing is recorded or saved here now. Please copy what you have typed.
            </Typography>
          </BottomBar>
        ) : isEarly ? (
          <CallControlEarly startTime={meeting.startTime} onStart={startEarly} />
        ) : (
          <CallControl
            call={call}
            meeting={meeting}
            botUrl={meeting.meetingUrl || (query.get('joinUrl') ?? '')}
          />
        )
      }
    >
      {isRecording && call.callSource === 'local' && (
        <IdleTimerDialog
          lines={details.linesHeard}
          onDisconnect={call.disconnectAudioSource}
          onTimeout={call.endInSilence}
        />
      )}
    </LiveLayout>
  );
}

function Panes({ details, isChanging }: { details: MeetingDetails; isChanging: boolean }) {
  const isWide = useMediaQuery('(min-width: 1000px)', { noSsr: true });
  if (!isChanging) return <TabControl details={details} isWide={isWide} />;
  if (!details.meetingScript) return <NoteCategoriesSkeleton />;
  return isWide ? <PanesSkeleton /> : <TabControlSkeleton />;
}

interface LayoutProps {
  header: ReactNode;
  body: ReactNode;
  bar: ReactNode;
  children?: ReactNode;
}

function LiveLayout({ header, body, bar, children }: LayoutProps) {
  // The script fills what the header leaves, so that the page needn't scroll.
  const { ref, height = 90 } = useResizeObserver<HTMLDivElement>();
  return (
    <Stack
      sx={{ gap: 2, maxWidth: 'xl', mx: 'auto', pb: 7 }}
      style={{ [HEADER_HEIGHT]: `${height}px` } as CSSProperties}
    >
      <div ref={ref}>{header}</div>
      <Divider />
      {body}
      {bar}
      {children}
    </Stack>
  );
}

const PanesSkeleton = () => (
  <Box sx={{ display: 'grid', gridTemplateColumns: '5fr 7fr', gap: 3 }}>
    <ScriptSekeleton />
    <NoteCategoriesSkeleton />
  </Box>
);

function LiveMeetingSkeleton() {
  const isWide = useMediaQuery('(min-width: 1000px)', { noSsr: true });
  return (
    <LiveLayout
      header={<CallHeaderSkeleton />}
      body={isWide ? <PanesSkeleton /> : <TabControlSkeleton />}
      bar={<CallControlSkeleton />}
    />
  );
}

function MeetingNotFound() {
  return (
    <Stack sx={{ gap: 1, alignItems: 'center', py: 8, textAlign: 'center' }}>
      <Typography variant="h1">Meeting not found</Typography>
      <Typography color="text.secondary">The meeting you are looking for does not exist.</Typography>
    </Stack>
  );
}
