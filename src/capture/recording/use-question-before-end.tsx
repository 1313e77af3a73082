import { useState } from 'react';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';

const AND = new Intl.ListFormat('en-GB', { type: 'conjunction' });

/** Tells whose recording or call ends with the meeting, too; empty where nobody else may be talking. */
export const formatOthersTalking = (names: string[]): string =>
  names.length > 0
    ? `${AND.format(names)} may still be talking. Their recording or call ends with the meeting.`
    : '';

/** Asks before a member ends a meeting in which colleagues may still be talking. */
export function useQuestionBeforeEnd(othersTalking: string[], end: () => void) {
  // The question stays as it was asked, also when they stop talking meanwhile.
  const [question, setQuestion] = useState('');
  return {
    askBeforeEnd: () => (othersTalking.length > 0 ? setQuestion(formatOthersTalking(othersTalking)) : end()),
    endQuestion: question && (
      <ConfirmDialog title="End the meeting for everybody?" onClose={() => setQuestion('')} onConfirm={end}>
        {question}
      </ConfirmDialog>
    ),
  };
}
