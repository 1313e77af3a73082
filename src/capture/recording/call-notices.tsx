import { Button } from '@mui/material';
import { useStore } from 'zustand';
import { isMeetingGone } from '../../core/api/errors.ts';
import { formatNames } from '../../meetings/interruption-question.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { useRestoreMeeting } from '../../meetings/meeting-details.ts';
import { isUnheard, UNHEARD, useCalls } from '../../telephony/calls.ts';
import { LATE_SOUND, useLateSound } from '../../telephony/late-sound.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { useGetActiveSource } from './meeting-sources.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import { BarNotices, Notice } from './recording-bar.tsx';
import type { MeetingCallState } from './use-meeting-call.ts';
import { findRecorders } from './use-question-beside-recording.tsx';
import type { Press } from './use-single-press.ts';

/** Notice that sound is kept on this computer, while it can't be sent. */
function UploadTrouble({ meeting: { teamId, $id } }: { meeting: Meeting }) {
  const { trouble } = useStore(uploadOf(teamId, $id).state);
  const isCallLate = useLateSound();
  const shown = trouble ?? (isCallLate && LATE_SOUND);
  return shown && <Notice>{shown}</Notice>;
}

/** Notice that nothing comes from the microphone during the meeting's phone call. */
function UnheardCall({ meeting: { $id } }: { meeting: Meeting }) {
  const call = useCalls(callOf($id));
  return call && isUnheard(call) && <Notice>{UNHEARD}</Notice>;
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
function DeletedMeeting({ meeting: { teamId, $id, deletedBy } }: { meeting: Meeting }) {
  const { mutate, isPending } = useRestoreMeeting();
  return (
    <Notice>
      {deletedBy ? `${deletedBy.name} has deleted this meeting.` : 'This meeting was deleted.'} Restore it to
      keep what is recorded and typed.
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

/** Notice that a colleague records the talk, too, which may be in the same room. */
function RecordedByOthers({ call: { talking, callSource, callStatus } }: Pick<Props, 'call'>) {
  const recorders = findRecorders(talking);
  if (recorders.length === 0) return null;
  const isRecordedTwice = callSource === 'local' && callStatus === 'connected';
  return (
    <Notice>
      {isRecordedTwice
        ? `${formatNames(recorders)} may be recording this meeting, too. If you are in the same room, the transcript gets every sentence twice.`
        : `${formatNames(recorders)} may be recording this meeting already.`}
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
    <RecordedByOthers call={call} />
    <UnheardCall meeting={meeting} />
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
          ? "What you type now isn't saved in the meeting."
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
