import { Box, Button, Typography } from '@mui/material';
import { type ReactNode, useState } from 'react';
import type { MeetingIds } from '../../meetings/meeting.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { BottomBar } from './bottom-bar.tsx';
import { heldMeeting } from './held-meeting.ts';
import { useHeldMeetings } from './held-state.ts';
import { RecorderStatus } from './recorder-status.tsx';
import { BarButton } from './sources/source-popover.tsx';

export const Notice = ({ children }: { children: ReactNode }) => (
  <Typography
    component="div"
    variant="body2"
    sx={{ px: 2, py: 1, textAlign: 'center', bgcolor: 'info.light', borderTop: 1, borderColor: 'divider' }}
  >
    {children}
  </Typography>
);

/** Notices above a bar, with how the microphone does. They move no button. */
export function BarNotices({ meetingId, children }: { meetingId: string; children?: ReactNode }) {
  const pause = useHeldMeetings((meetings) => meetings[meetingId]?.pause);
  const isSilent = useHeldMeetings((meetings) => meetings[meetingId]?.isSilent);
  const substitute = useHeldMeetings((meetings) => meetings[meetingId]?.substitute);
  const [known, setKnown] = useState<string>();
  return (
    <Box role="status" sx={{ position: 'absolute', left: 0, right: 0, bottom: '100%' }}>
      {pause && <Notice>The recording is paused, and goes on as soon as it can. {pause}</Notice>}
      {isSilent && (
        <Notice>Nothing is heard from your microphone. If you are speaking, it may be muted.</Notice>
      )}
      {children}
      {/* The lowest, so that no other notice moves its button. */}
      {substitute && substitute !== known && (
        <Notice>
          Your microphone was disconnected. The recording goes on with another one: {substitute}.
          <Button size="small" onClick={() => setKnown(substitute)} sx={{ ml: 1 }}>
            OK
          </Button>
        </Notice>
      )}
    </Box>
  );
}

/** Bar that shows and stops a recording whose page isn't there. */
export function RecordingBar({ ids }: { ids: MeetingIds }) {
  const { showAlert } = useAlertContext();
  const held = heldMeeting(ids, showAlert);
  const isRecording = useHeldMeetings(() => held.isRecorded);
  return (
    <BottomBar notice={<BarNotices meetingId={ids.meetingId} />}>
      <BarButton
        color="error"
        icon={<AppIcon icon="fluent:mic-link-24-regular" />}
        label="Disconnect Microphone"
        onClick={() => held.disconnect('a press')}
      />
      <RecorderStatus meetingId={ids.meetingId} isRecording={isRecording} isBotWaiting={false} />
    </BottomBar>
  );
}
