import { Button } from '@mui/material';
import { useStore } from 'zustand';
import { isMeetingGone } from '../../core/api/errors.ts';
import type { Meeting } from '../../meetings/meeting.ts';
import { useRestoreMeeting } from '../../meetings/meeting-details.ts';
import { LATE_SOUND, useLateSound } from '../../telephony/late-sound.ts';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { useGetActiveSource } from './meeting-sources.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import { BarNotices, Notice } from './recording-bar.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';
import type { Press } from './use-single-press.ts';

/** Notice that sound is kept on this computer, while it can't be sent. */
function UploadTrouble({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { trouble } = useStore(uploadOf(teamId, $id).state);
  const isCallLate = useLateSound();
  const shown = trouble ?? (isCallLate && LATE_SOUND);
  return shown && <Notice>{shown}</Notice>;
}

/** Notice that a reload has ended the phone call, once the service knows of none. */
function CutOffCall({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { data: source } = useGetActiveSource(teamId, $id, { enabled: true });
  return (
    source !== undefined &&
    !source?.sourceId && (
      <Notice>The call ended when the page was reloaded. What was recorded until then is kept.</Notice>
    )
  );
}

/** Notice that the meeting was deleted while it is held, with the offer to restore it. */
function DeletedMeeting({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { mutate, isPending } = useRestoreMeeting();
  return (
    <Notice>
      This meeting was deleted. Restore it to keep what is recorded and typed.
      <SteadyButton
        size="small"
        disabled={isPending}
        onClick={() => mutate({ teamId, meetingId: $id })}
        sx={{ ml: 1 }}
      >
        Restore
      </SteadyButton>
    </Notice>
  );
}

interface Props {
  call: MeetingCallState;
  meeting: Meeting;
  /** Whether what fed the meeting has ended with its page. */
  isCutOff: boolean;
  onGoOn: (press: Press) => void;
}

/** What the member has to know of the meeting's recording, above the bar. */
export const CallNotices = ({ call, meeting, isCutOff, onGoOn }: Props) => (
  <BarNotices meetingId={meeting.$id}>
    <UploadTrouble meeting={meeting} />
    {isMeetingGone(call.detailsError) ? (
      <Notice>
        This meeting was deleted. What is recorded and typed now stays on this computer until a colleague
        restores it.
      </Notice>
    ) : (
      meeting.deletionId && <DeletedMeeting meeting={meeting} />
    )}
    {call.shutReason && call.isFedHere && (
      <Notice>
        {call.shutReason}{' '}
        {call.callSource === 'phone'
          ? "Your call goes on until you hang up, but what you type now isn't saved in the meeting."
          : 'Your recording goes on until you end it, but the meeting may not get what you say and type now.'}
      </Notice>
    )}
    {call.endDuringUpload && (
      <Notice>
        {call.endDuringUpload}. Your file is still being uploaded and will be added. Please leave the window
        open until then.
      </Notice>
    )}
    {isCutOff &&
      (call.callSource === 'phone' ? (
        <CutOffCall meeting={meeting} />
      ) : (
        <Notice>
          The recording ended when the page was left. What was recorded until then is kept.
          <Button size="small" onClick={onGoOn} sx={{ ml: 1 }}>
            Go On Recording
          </Button>
        </Notice>
      ))}
  </BarNotices>
);
