import { Typography } from '@mui/material';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import type { Meeting } from './meeting.ts';
import { useSetPrivacy } from './meeting-details.ts';

interface Props {
  meeting: Meeting;
  /** Explanation of what the change means. */
  dialogContent: string;
  onClose: () => void;
}

/** Confirmation of a change of who can see a meeting. */
export function SettingMeetingPrivateDialog({ meeting, dialogContent, onClose }: Props) {
  const { mutate, errorText } = useSetPrivacy({
    success: 'Meeting privacy updated successfully',
    showsError: true,
  });
  const toggle = () =>
    mutate(
      { teamId: meeting.teamId, meetingId: meeting.$id, private: !meeting.private },
      { onSuccess: onClose },
    );
  return (
    <DialogFrame
      title="You're changing who can see this meeting"
      onClose={onClose}
      submitLabel={
        <span style={{ textTransform: 'none' }}>
          {meeting.private ? 'Make this meeting Non-Private' : 'Make this Meeting Private'}
        </span>
      }
      onSubmit={toggle}
      error={errorText}
    >
      <Typography sx={{ mb: 2 }}>Just a heads-up before we update this meeting's privacy setting.</Typography>
      <Typography sx={{ color: 'text.secondary' }}>{dialogContent}</Typography>
    </DialogFrame>
  );
}
