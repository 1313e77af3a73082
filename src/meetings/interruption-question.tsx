import { ConfirmDialog } from '../ui/confirm-dialog.tsx';
import { answerInterruption, type InterruptingPress, useInterruptionQuestion } from './interruptions.ts';
import type { OtherTalking } from './meeting-details.ts';

const AND = new Intl.ListFormat('en-GB', { type: 'conjunction' });

/** Names of colleagues in a sentence. One who talks by two sources is named once. */
export const formatNames = (others: OtherTalking[]): string =>
  AND.format(new Map(others.map(({ accountId, name }) => [accountId, name])).values());

/** What becomes of those who talk, by what was pressed. */
const QUESTIONS: Record<InterruptingPress, { title: string; outcome: string }> = {
  end: {
    title: 'End the meeting for everybody?',
    outcome: 'Their recording or call ends with the meeting.',
  },
  private: {
    title: 'Make the meeting private now?',
    outcome:
      'They can’t go on recording then, nor open the meeting. What was recorded until then stays in it, for you alone.',
  },
  delete: {
    title: 'Delete the meeting now?',
    outcome: 'What they record is deleted with the meeting.',
  },
  bots: {
    title: 'Disconnect the bot for everybody?',
    outcome: 'The meeting bot leaves, and nothing more of their talk is recorded.',
  },
  phone: {
    title: 'End the phone call for everybody?',
    outcome: 'The call ends for them, too.',
  },
  conference: {
    title: 'End the conference call for everybody?',
    outcome: 'The call ends for them, too.',
  },
};

/** Tells whom a press interrupts; empty where nobody else may be talking. */
export const formatInterruption = (press: InterruptingPress, others: OtherTalking[]): string =>
  others.length > 0 ? `${formatNames(others)} may still be talking. ${QUESTIONS[press].outcome}` : '';

/** Asks before a press interrupts colleagues, on whichever screen it was made. */
export function InterruptionQuestion() {
  const question = useInterruptionQuestion((state) => state.question);
  if (!question) return null;
  const { press, others } = question;
  return (
    <ConfirmDialog
      title={QUESTIONS[press].title}
      danger={press === 'delete'}
      onClose={() => answerInterruption(false)}
      onConfirm={() => answerInterruption(true)}
    >
      {formatInterruption(press, others)}
    </ConfirmDialog>
  );
}
