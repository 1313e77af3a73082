import { create } from 'zustand';
import { ServiceError } from './api/errors.ts';

interface Question {
  answer?: PromiseWithResolvers<void>;
  /** Access token of the session that is over, if it is still stored. */
  refused?: string;
}

const useQuestion = create<Question>()(() => ({}));

/** Whether the member is asked to sign in again on a page that holds what isn't saved, since its session is over. */
export const useIsSignInDue = () => useQuestion(({ answer }) => answer !== undefined);

/** Undefined unless the member is asked. Settles once they are back; rejects when they leave the page instead. */
export const whenSignedInAgain = () => useQuestion.getState().answer?.promise;

/** Asks the member to sign in again on the page. What it reads and saves waits until then. */
export function askToSignInAgain(refused?: string): Promise<void> {
  const answer = useQuestion.getState().answer ?? Promise.withResolvers<void>();
  // Nobody may be waiting for it.
  answer.promise.catch(() => {});
  useQuestion.setState({ answer, ...(refused && { refused }) });
  return answer.promise;
}

/** Whether the member was asked, and this access token is the one of a new session. */
export function isSignedInAgain(token: string | undefined): boolean {
  const { answer, refused } = useQuestion.getState();
  return answer !== undefined && token !== refused;
}

/** Ends the question: the member has signed in again, or is leaving the page. */
export function answerSignIn(isBack: boolean): void {
  const { answer } = useQuestion.getState();
  useQuestion.setState({}, true);
  if (isBack) answer?.resolve();
  else answer?.reject(new ServiceError('unauthorized', 401));
}
