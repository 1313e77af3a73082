import { Link, Stack, Typography } from '@mui/material';
import { Link as RouterLink } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import type { Meeting, MeetingIds } from '../meetings/meeting.ts';
import { useRestoreMeeting } from '../meetings/meeting-details.ts';
import { usePreference } from '../preferences/member-preferences.ts';
import { LoadingButton } from '../ui/loading-button.tsx';

/** Explanation for owners of short meetings, which are deleted automatically. */
function ShortMeetingNote({ meeting }: { meeting: Meeting }) {
  const { teamId, accountId, startTime, endTime } = meeting;
  const { account } = useAccountContext();
  const isOwn = account?.$id === accountId;
  const { data } = usePreference('shortMeetingDuration', isOwn ? { teamId, accountId } : {});
  const shortest = data?.value ?? 0;
  // A meeting that was never held has no length.
  const isShort = Date.parse(endTime) - Date.parse(startTime) < shortest * 1000;
  if (!isShort) return null;
  return (
    <Typography sx={{ color: 'text.secondary' }}>
      Your meetings that are shorter than {shortest / 60} min are deleted automatically.{' '}
      <Link component={RouterLink} to={appRoutes.settings.general(teamId)}>
        Change this in the settings
      </Link>
    </Typography>
  );
}

/** Replaces the page of a deleted meeting, with a button to restore it. Who may not do that doesn't find the meeting. */
export function RestoreMeetingHeader({ meeting, ...ids }: MeetingIds & { meeting: Meeting }) {
  const { mutate, isPending } = useRestoreMeeting();
  return (
    <Stack spacing={2} sx={{ alignItems: 'flex-start', py: 2 }}>
      <Typography variant="h1" sx={{ overflowWrap: 'anywhere' }}>
        {meeting.description}
      </Typography>
      <Typography>
        The meeting you are looking for has been scheduled for deletion.
        <br />
        Click the button below to restore it.
      </Typography>
      <ShortMeetingNote meeting={meeting} />
      <LoadingButton variant="outlined" loading={isPending} disabled={isPending} onClick={() => mutate(ids)}>
        Restore
      </LoadingButton>
    </Stack>
  );
}
