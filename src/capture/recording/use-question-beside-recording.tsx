import { useState } from 'react';
import { formatNames } from '../../meetings/interruption-question.tsx';
import type { OtherTalking } from '../../meetings/meeting-details.ts';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';

/** Colleagues who may be recording the talk with their microphones. */
export const findRecorders = (talking: OtherTalking[]) => talking.filter(({ type }) => type === 'local');

/** Asks before a member records a talk that a colleague records already. */
export function useQuestionBesideRecording(talking: OtherTalking[]) {
  const [question, setQuestion] = useState<{ names: string; record: () => void }>();
  const askBeside = (record: () => void) => {
    const recorders = findRecorders(talking);
    if (recorders.length > 0) setQuestion({ names: formatNames(recorders), record });
    else record();
  };
  return {
    askBeside,
    besideQuestion: question && (
      <ConfirmDialog
        title="Record it a second time?"
        onClose={() => setQuestion(undefined)}
        onConfirm={question.record}
      >
        {question.names} may be recording this meeting already. If you are in the same room, the transcript
        would have every sentence twice.
      </ConfirmDialog>
    ),
  };
}
