import { useState } from 'react';
import { ConfirmDialog } from '../../ui/confirm-dialog.tsx';

const AND = new Intl.ListFormat('en-GB', { type: 'conjunction' });

/** Tells whose recording or call ends with the meeting, too; empty where nobody else may be talking. */
export const formatOthersTalking = (names: string[]): string =>
  names.length > 0
    ? `${AND.format(names)} may still be talking. Their recording or call ends with the meeting.`
    : '';

/** Asks before a member ends the meeting, or the phone call, of colleagues who may still be talking. */
export function useQuestionBeforeEnd(othersTalking: string[]) {
  // The question stays as it was asked, also when they stop talking meanwhile.
  const [question, setQuestion] = useState<{ title: string; text: string; end: () => void }>();
  const askFirst = (title: string, text: string, end: () => void) =>
    othersTalking.length > 0 ? setQuestion({ title, text, end }) : end();
  return {
    askBeforeEnd: (end: () => void) =>
      askFirst('End the meeting for everybody?', formatOthersTalking(othersTalking), end),
    askBeforeHangUp: (end: () => void) =>
      askFirst(
        'End the phone call for everybody?',
        `${AND.format(othersTalking)} may still be talking. The call ends for them, too.`,
        end,
      ),
    endQuestion: question && (
      <ConfirmDialog title={question.title} onClose={() => setQuestion(undefined)} onConfirm={question.end}>
        {question.text}
      </ConfirmDialog>
    ),
  };
}
