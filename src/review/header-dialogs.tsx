import { useNavigate } from 'react-router';
import { type Meeting, useDeleteMeeting } from '../capture/meetings.ts';
import { useAlertContext } from '../core/alerts.tsx';
import { formatErrorMessage } from '../core/api/errors.ts';
import { useSetPrivacy } from '../dashboard/meeting-details.ts';
import { DeleteMeetingDialog } from '../ui/delete-meeting-dialog.tsx';
import { SettingMeetingPrivateDialog } from '../ui/meeting-privacy-dialog.tsx';
import { getPrivacyContent } from './privacy.ts';

interface Props {
  meeting: Meeting;
  onClose: () => void;
}

export function PrivacyDialog({ meeting, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const { mutate, isPending, error } = useSetPrivacy();
  const toggle = () =>
    mutate(
      { teamId: meeting.teamId, meetingId: meeting.$id, private: !meeting.private },
      {
        onSuccess: () => {
          showAlert('Meeting privacy updated successfully', 'success');
          onClose();
        },
      },
    );
  return (
    <SettingMeetingPrivateDialog
      open
      onClose={onClose}
      dialogContent={getPrivacyContent(meeting.private).dialogContent}
      isPrivate={meeting.private}
      isPrivacySettingLoading={isPending}
      privacyErrorCode={error ? formatErrorMessage(error) : undefined}
      onPrivacyToggle={toggle}
    />
  );
}

export function DeleteDialog({ meeting, onClose }: Props) {
  const { showAlert } = useAlertContext();
  const navigate = useNavigate();
  const { mutate, isPending } = useDeleteMeeting();
  const remove = () =>
    mutate(
      { teamId: meeting.teamId, meetingId: meeting.$id },
      {
        onSuccess: () => {
          navigate('/app', { replace: true });
          showAlert('Meeting deleted successfully', 'info');
        },
        onSettled: onClose,
      },
    );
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
