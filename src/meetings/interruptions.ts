import { create } from 'zustand';
import { ServiceError } from '../core/api/errors.ts';
import { atLogout } from '../core/logout.ts';
import { queryClient } from '../core/query-client.ts';
import type { MeetingIds } from './meeting.ts';
import { meetingDetailsQuery, type OtherTalking } from './meeting-details.ts';

/** Presses by which a member may interrupt colleagues. The last three disconnect a source of this kind. */
export type InterruptingPress = 'end' | 'private' | 'delete' | 'bots' | 'phone' | 'conference';

interface Question {
  press: InterruptingPress;
  others: OtherTalking[];
  answer: (isConfirmed: boolean) => void;
}

/** The question whether colleagues are to be interrupted, while it's open. */
export const useInterruptionQuestion = create<{ question?: Question }>()(() => ({}));

/** Closes the question that is open. What it was about is cancelled unless it was confirmed. */
export function answerInterruption(isConfirmed: boolean): void {
  const { question } = useInterruptionQuestion.getState();
  useInterruptionQuestion.setState({}, true);
  question?.answer(isConfirmed);
}

atLogout(() => answerInterruption(false));

/** Returns the accounts of those whom the member has agreed to interrupt. Rejects, as cancelled, when they haven't. */
async function ask(press: InterruptingPress, others: OtherTalking[]): Promise<string[]> {
  answerInterruption(false);
  const isConfirmed = await new Promise<boolean>((answer) =>
    useInterruptionQuestion.setState({ question: { press, others, answer } }),
  );
  if (!isConfirmed) throw new DOMException('Nobody is to be interrupted.', 'AbortError');
  return others.map(({ accountId }) => accountId);
}

/** Whether the service has refused a press since it would interrupt colleagues of whom its member wasn't told. */
export const isOthersTalking = (error: unknown): boolean =>
  error instanceof ServiceError && error.message === 'others_talking';

/**
 * Sends what a press asks for, with the accounts of those whom it interrupts. The member is asked first if colleagues are known to
 * be talking, and again when the service knows of more. Rejects, as cancelled, when they then leave it. `told` holds the accounts
 * of those of whom the member knows already.
 */
export async function interruptOthers<Result>(
  { teamId, meetingId }: MeetingIds,
  press: InterruptingPress,
  send: (interrupts: string[]) => Promise<Result>,
  told?: string[],
): Promise<Result> {
  const query = meetingDetailsQuery(teamId, meetingId);
  const isInterrupted = ({ type }: OtherTalking) =>
    ['end', 'private', 'delete'].includes(press) || type !== 'local';
  const known = queryClient.getQueryData(query.queryKey)?.data.talking.filter(isInterrupted) ?? [];
  let interrupts = told ?? (known.length > 0 ? await ask(press, known) : []);
  for (;;) {
    try {
      return await send(interrupts);
    } catch (error) {
      if (!isOthersTalking(error)) throw error;
      // A read that is under way may not know of them yet.
      await queryClient.cancelQueries(query);
      const details = await queryClient.fetchQuery({ ...query, staleTime: 0 }).catch(() => undefined);
      const others = details?.data.talking.filter(isInterrupted) ?? [];
      // They may have stopped just now, or the connection is lost.
      if (others.every(({ accountId }) => interrupts.includes(accountId))) throw error;
      interrupts = await ask(press, others);
    }
  }
}
