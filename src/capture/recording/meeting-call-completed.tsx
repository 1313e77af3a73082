import { Button, Stack, Typography } from '@mui/material';
import { useEffect, useEffectEvent, useState } from 'react';
import { useLocation, useNavigate, useParams } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { appRoutes } from '../../core/app-routes.ts';
import { Page } from '../../core/page.tsx';
import { useMeetingDetails } from '../../meetings/meeting-details.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatNewIds } from '../../ui/ids.ts';

const SECONDS = 30;

/** Page that confirms a meeting's end and leads on to its review. */
export function MeetingCallCompleted() {
  const { teamId = '', meetingId = '' } = useParams();
  const { state } = useLocation();
  // The meeting may have been renamed just before its end.
  const { data: details } = useMeetingDetails(formatNewIds(teamId), formatNewIds(meetingId));
  const name = details?.meeting.description || state?.meetingName || 'Unknown Meeting';
  const { account } = useAccountContext();
  const endedBy = details?.meeting.endedBy;
  const colleague = endedBy && endedBy.accountId !== account?.$id ? endedBy.name : undefined;
  const ender = state?.hasEndedItself ? 'Noterra' : colleague;
  const navigate = useNavigate();
  const [secondsLeft, setSecondsLeft] = useState(SECONDS);

  const openReview = useEffectEvent(() =>
    navigate(appRoutes.meetingHistorySingular(teamId, meetingId), { replace: true }),
  );
  useEffect(() => {
    const timer = setInterval(() => setSecondsLeft((seconds) => seconds - 1), 1000);
    return () => clearInterval(timer);
  }, []);
  useEffect(() => {
    if (secondsLeft < 0) openReview();
  }, [secondsLeft]);

  return (
    <Page title="Meeting Call Completed">
      <Stack sx={{ alignItems: 'center', gap: 2, pt: 8, px: 2, textAlign: 'center' }}>
        <AppIcon icon="mdi:information-outline" sx={{ fontSize: 72, color: 'info.main' }} />
        <Typography variant="h1">Meeting Succesfully Completed</Typography>
        <Typography sx={{ maxWidth: 560, overflowWrap: 'anywhere' }}>
          {ender ? `${ender} has ended` : 'You successfully completed'} the meeting named{' '}
          <strong>'{name}'</strong>.
        </Typography>
        <Stack
          direction="row"
          sx={{
            flexWrap: 'wrap',
            gap: 2,
            width: '100%',
            maxWidth: 396,
            '& > button': { flex: '1 0 0', minWidth: 'max-content', px: 1 },
          }}
        >
          <Button variant="outlined" onClick={() => navigate(appRoutes.dashboard, { replace: true })}>
            Back To Dashboard
          </Button>
          <Button
            variant="contained"
            onClick={() => navigate(appRoutes.meetingHistorySingular(teamId, meetingId), { replace: true })}
          >
            View Meeting ({Math.max(secondsLeft, 0)})
          </Button>
        </Stack>
      </Stack>
    </Page>
  );
}
