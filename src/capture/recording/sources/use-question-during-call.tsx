import { useState } from 'react';
import { type OngoingCall, useCalls } from '../../../telephony/calls.ts';
import { callBeside } from '../../../telephony/phone-calls.ts';
import { ConfirmDialog } from '../../../ui/confirm-dialog.tsx';
import { formatPhoneNumber } from '../../../ui/phone-numbers.ts';

interface Question {
  call: OngoingCall;
  connect: () => void;
}

/**
 * Asks before a source is connected while the member is on a call of another meeting. That call goes on beside it, since
 * only hanging up ends a call.
 */
export function useQuestionDuringCall(meetingId: string) {
  const [question, setQuestion] = useState<Question>();
  const askDuringCall = (connect: () => void) => {
    const call = callBeside(meetingId)(useCalls.getState());
    if (call) setQuestion({ call, connect });
    else connect();
  };
  if (!question) return { askDuringCall, dialog: null };
  const { direction, from, to } = question.call;
  return {
    askDuringCall,
    dialog: (
      <ConfirmDialog
        title="You are on a call"
        onClose={() => setQuestion(undefined)}
        onConfirm={question.connect}
      >
        Your call with {formatPhoneNumber(direction === 'INCOMING' ? from : to)} goes on until you hang up.
        This meeting may then record what you say there. Do you want to connect it all the same?
      </ConfirmDialog>
    ),
  };
}
