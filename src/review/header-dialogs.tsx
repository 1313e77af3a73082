import { useNavigate } from 'react-router';
import { DeleteMeetingDialog } from '../meetings/delete-meeting-dialog.tsx';
import { usePrivacyDialog } from '../meetings/meeting-details.ts';
import { SettingMeetingPrivateDialog } from '../meetings/meeting-privacy-dialog.tsx';
import { type Meeting, useDeleteMeeting } from '../meetings/meetings.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { getPrivacyContent } from './privacy.ts';

interface Props {
  meeting: Meeting;
  onClose: () => void;
}

export function PrivacyDialog({ meeting, onClose }: Props) {
  const change = usePrivacyDialog(meeting, onClose);
  return (
    <SettingMeetingPrivateDialog
      {...change}
      onClose={onClose}
      dialogContent={getPrivacyContent(meeting.private).dialogContent}
    />
  );
}

export function DeleteDialog({ meeting, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const { mutateAsync, isPending } = useDeleteMeeting();
  const remove = useOneAtATime(async () => {
    try {
      await mutateAsync({ teamId: meeting.teamId, meetingId: meeting.$id });
      navigate('/app', { replace: true });
      showAlert('Meeting deleted successfully', 'info');
    } catch {
      // The failure has been told; the member stays here.
    }
    onClose();
  });
  return (
    <DeleteMeetingDialog
      open
      meetingDescription={meeting.description}
      meetingStartTime={meeting.startTime}
      handleClose={onClose}
      handleDeleteMeeting={remove}
      deleting={isPending}
    />
  );
}
