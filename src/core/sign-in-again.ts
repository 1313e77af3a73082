import { create } from 'zustand';
import { ServiceError } from './api/errors.ts';

const useQuestion = create<{ answer?: PromiseWithResolvers<void> }>()(() => ({}));

/** Whether the member is asked to sign in again on a page whose session is over, since words on it are not saved. */
export const useIsSignInDue = () => useQuestion(({ answer }) => answer !== undefined);

/** Undefined unless the member is asked. Settles once they are back; rejects when they leave the page instead. */
export const whenSignedInAgain = () => useQuestion.getState().answer?.promise;

/** Asks the member to sign in again on the page. What it reads and saves waits until then. */
export function askToSignInAgain(): Promise<void> {
  const answer = useQuestion.getState().answer ?? Promise.withResolvers<void>();
  // Nobody may be waiting for it.
  answer.promise.catch(() => {});
  useQuestion.setState({ answer });
  return answer.promise;
}

/** Ends the question: the member has signed in again, or is leaving the page. */
export function answerSignIn(isBack: boolean): void {
  const { answer } = useQuestion.getState();
  useQuestion.setState({ answer: undefined });
  if (isBack) answer?.resolve();
  else answer?.reject(new ServiceError('unauthorized', 401));
}
