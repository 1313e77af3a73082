import { useState } from 'react';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';

const AND = new Intl.ListFormat('en-GB', { type: 'conjunction' });

/** Tells whose recording ends with the meeting, too; empty where nobody else may be recording. */
export const formatOthersRecording = (names: string[]): string =>
  names.length > 0 ? `${AND.format(names)} may still be recording it, which ends with the meeting.` : '';

/** Asks before a member ends a meeting that colleagues may still be recording, who would talk on unheard. */
export function useQuestionBeforeEnd(othersRecording: string[], end: () => void) {
  const [isAsked, setIsAsked] = useState(false);
  return {
    askBeforeEnd: () => (othersRecording.length > 0 ? setIsAsked(true) : end()),
    endQuestion: isAsked && (
      <ConfirmDialog title="End the meeting for everybody?" onClose={() => setIsAsked(false)} onConfirm={end}>
        {formatOthersRecording(othersRecording)}
      </ConfirmDialog>
    ),
  };
}
