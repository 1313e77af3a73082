import { Box, Button, Typography } from '@mui/material';
import { type ReactNode, useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { isMeetingGone } from '../../core/api/errors.ts';
import { formatNames } from '../../meetings/interruption-question.tsx';
import type { Meeting } from '../../meetings/meeting.ts';
import { useRestoreMeeting } from '../../meetings/meeting-details.ts';
import { isUnheard, UNHEARD, useCalls } from '../../telephony/calls.ts';
import { LATE_SOUND, useLateSound } from '../../telephony/late-sound.ts';
import { callOf } from '../../telephony/phone-calls.ts';
import { Logger } from '../../ui/logger.ts';
import { SteadyButton } from '../../ui/steady-button.tsx';
import { useGetActiveSource } from './meeting-sources.ts';
import { holdRecorder } from './microphone/recorder-lock.ts';
import { uploadOf } from './microphone/recording-upload.ts';
import type { MeetingCallState } from './use-meeting-call.ts';
import { findRecorders } from './use-question-beside-recording.tsx';
import type { Press } from './use-single-press.ts';

const Notice = ({ children }: { children: ReactNode }) => (
  <Typography
    component="div"
    variant="body2"
    sx={{ px: 2, py: 1, textAlign: 'center', bgcolor: 'info.light', borderTop: 1, borderColor: 'divider' }}
  >
    {children}
  </Typography>
);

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

/** Notice that the recording has ended with its page, with the offer to go on. */
function CutOffRecording({ meetingId, onGoOn }: { meetingId: string; onGoOn: (press: Press) => void }) {
  const [hasEnded, setHasEnded] = useState(false);
  useEffect(() => {
    // A copy of a tab seems to be reloaded, too, but the tab itself goes on recording.
    holdRecorder(meetingId).then((letGo) => {
      letGo();
      setHasEnded(true);
    }, Logger.info);
  }, [meetingId]);
  return (
    hasEnded && (
      <Notice>
        The recording ended when the page was left. What was recorded until then is kept.
        <Button size="small" onClick={onGoOn} sx={{ ml: 1 }}>
          Go On Recording
        </Button>
      </Notice>
    )
  );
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
        ? `${formatNames(recorders)} may be recording this meeting, too. If you are in the same room, one recording is enough: with two, the transcript has every sentence twice.`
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
  <Box role="status" sx={{ position: 'absolute', left: 0, right: 0, bottom: '100%' }}>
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
    {call.shutReason && call.isFedHere && call.callSource === 'phone' && (
      <Notice>
        {call.shutReason} Your call goes on until you hang up, but what you type now isn't saved in the
        meeting.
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
        <CutOffRecording meetingId={meeting.$id} onGoOn={onGoOn} />
      ))}
  </Box>
);
