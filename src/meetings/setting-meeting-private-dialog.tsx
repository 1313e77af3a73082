import { Typography } from '@mui/material';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { type ChangeOptions, useChange } from '../core/change.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { interruptOthers } from './interruptions.ts';
import type { Meeting, MeetingIds } from './meeting.ts';
import { meetingKeys } from './meeting-details.ts';

interface PrivacyChange extends MeetingIds {
  private: boolean;
}

/** Only making a meeting private interrupts anybody. */
function setPrivacy({ private: isPrivate, ...ids }: PrivacyChange): Promise<unknown> {
  const path = endpoints.v1.teams.meetings.functions.privacySetupForMeetings(ids.teamId, ids.meetingId);
  const send = (interrupts: string[]) => instance.post(path, { private: isPrivate, interrupts });
  return isPrivate ? interruptOthers(ids, 'private', send) : send([]);
}

export const useSetPrivacy = (told: Pick<ChangeOptions<unknown>, 'success' | 'showsError' | 'inTurn'> = {}) =>
  useChange(setPrivacy, { ...told, refresh: meetingKeys });

/** Change of a meeting's privacy for the dialog below, which tells its last failure until a change succeeds. */
export const usePrivacyChange = (isDialogOpen: boolean) =>
  useSetPrivacy({ success: 'Meeting privacy updated successfully', showsError: isDialogOpen });

interface Props {
  meeting: Meeting;
  change: ReturnType<typeof usePrivacyChange>;
  /** Explanation of what the change means. */
  dialogContent: string;
  onClose: () => void;
}

/** Confirmation of a change of who can see a meeting. */
export function SettingMeetingPrivateDialog({ meeting, change, dialogContent, onClose }: Props) {
  const toggle = () =>
    change.mutate(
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
      error={change.errorText}
    >
      <Typography sx={{ mb: 2 }}>Just a heads-up before we update this meeting's privacy setting.</Typography>
      <Typography sx={{ color: 'text.secondary' }}>{dialogContent}</Typography>
    </DialogFrame>
  );
}
