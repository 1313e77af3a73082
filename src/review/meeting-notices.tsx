import { Button, CircularProgress, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { appRoutes } from '../core/app-routes.ts';
import { HearingProgress } from '../media/hearing-progress.tsx';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { NoteTexts } from '../notes/note-texts.tsx';
import { MeetingHeader } from './meeting-header.tsx';

function Notice({ title, children }: { title?: string; children: ReactNode }) {
  return (
    <Stack spacing={3} sx={{ alignItems: 'center', textAlign: 'center', py: 8, px: 2 }}>
      {title && <Typography variant="h1">{title}</Typography>}
      {children}
    </Stack>
  );
}

const BackToDashboard = () => (
  <Button component={Link} to={appRoutes.dashboard} replace variant="outlined">
    Back To Dashboard
  </Button>
);

export function MeetingProcessing({ details: { meeting, hearing } }: { details: MeetingDetails }) {
  return (
    <>
      <MeetingHeader meeting={meeting} isMeetingProcessing />
      <Notice>
        <Typography role="status">
          The meeting you are looking for is not ready to view.
          <br />
          We’re working on processing your call. This may take a few minutes.
        </Typography>
        <HearingProgress hearing={hearing} />
        <CircularProgress aria-label="Processing" />
        <BackToDashboard />
      </Notice>
    </>
  );
}

export function MeetingFailed({ details: { meeting, meetingNotes } }: { details: MeetingDetails }) {
  return (
    <>
      <MeetingHeader meeting={meeting} />
      <Notice>
        <Typography role="status">
          Something appears to have gone wrong with the meeting.
          <br />
          We are unable to process the call.
        </Typography>
        <BackToDashboard />
      </Notice>
      <NoteTexts notes={meetingNotes ?? []} />
    </>
  );
}

export function MeetingNotFound() {
  return (
    <Notice title="Meeting not found">
      <Typography>The meeting you are looking for does not exist.</Typography>
      <BackToDashboard />
    </Notice>
  );
}

/** Message for a meeting that couldn't be loaded. The page tries again by itself; the button is faster. */
export function MeetingUnreadable({ error, onRetry }: { error: Error; onRetry: () => void }) {
  return (
    <Notice title="The meeting could not be loaded">
      <Typography>{formatErrorMessage(error)}</Typography>
      <Button variant="contained" onClick={onRetry}>
        Try Again
      </Button>
    </Notice>
  );
}
