import { type MutateOptions, type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useRef } from 'react';
import { type AlertSeverity, useAlertContext } from '../ui/alerts.tsx';
import { isCancellation } from '../ui/debounce.ts';
import { Logger } from '../ui/logger.ts';
import { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { needPage } from '../ui/typed-text/page-guard.ts';
import { useIsShown } from '../ui/use-is-shown.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';
import { formatErrorMessage } from './api/error-texts.ts';
import { formatRefusal } from './format-refusal.ts';

export interface ChangeOptions<Request, Result = unknown> {
  /** Message for a success, shown once all that the change touches has been read again. */
  success?: string | ((request: Request, result: Result) => string | undefined);
  /** Severity of the success alert. */
  severity?: AlertSeverity | ((result: Result) => AlertSeverity);
  /**
   * Message for a failure instead of the usual one, except where a colleague's change was the reason. A text is shown
   * only where the service has given no reason that people know.
   */
  failure?: string | ((reason: Error) => string);
  /** Beginnings of the keys of all that is read again, even after a failure: only its answer may have been lost. */
  refresh?: (request: Request) => readonly QueryKey[];
  /** Whether the screen shows `errorText` itself. An alert then tells of a failure only when the screen is gone. */
  showsError?: boolean;
  /** Name of a queue: changes with the same one wait for each other, and none is left out. */
  inTurn?: string;
}

/**
 * Sends a change and shows its outcome. While one is under way, `mutate` does nothing; it never throws, and calls its
 * own handlers only while the screen is there.
 */
export function useChange<Request = void, Result = unknown>(
  send: (request: Request, refusal?: ChangedMeanwhile) => Promise<Result>,
  {
    success,
    severity = 'success',
    failure,
    refresh,
    showsError = false,
    inTurn,
  }: ChangeOptions<Request, Result> = {},
) {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const wordFailure = (reason: Error) => {
    if (failure === undefined || reason instanceof ChangedMeanwhile) return formatErrorMessage(reason);
    return typeof failure === 'function' ? failure(reason) : formatRefusal(reason, failure);
  };
  /** The last refusal because of a colleague's change. The next try gets it, and may then replace that change. */
  const refusal = useRef<ChangedMeanwhile>(undefined);
  const isShown = useIsShown();

  const readAgain = (request: Request) =>
    Promise.all(
      (refresh?.(request) ?? []).map(async (queryKey) => {
        // Otherwise a first read that is still under way would be taken for the new one.
        await queryClient.cancelQueries({ queryKey, predicate: ({ state }) => state.data === undefined });
        await queryClient.invalidateQueries({ queryKey });
      }),
    );
  const { mutateAsync, isPending, variables, error } = useMutation({
    mutationFn: (request: Request) => {
      // Refused at the end of the session, it is sent again once its member is back.
      const release = needPage();
      return send(request, refusal.current).finally(release);
    },
    scope: inTurn ? { id: inTurn } : undefined,
    onSuccess: async (result, request) => {
      await readAgain(request);
      const text = typeof success === 'function' ? success(request, result) : success;
      if (text) showAlert(text, typeof severity === 'function' ? severity(result) : severity);
    },
    onError: (reason, request) => {
      // A cancelled change needs no message.
      if (isCancellation(reason)) return;
      if (reason instanceof ChangedMeanwhile) refusal.current = reason;
      Logger.error(reason);
      void readAgain(request);
      if (!showsError || !isShown()) showAlert(wordFailure(reason), 'error');
    },
  });
  const sendOne = async (
    request: Request,
    then?: Pick<MutateOptions<Result, Error, Request>, 'onSuccess' | 'onSettled'>,
  ) => void (await mutateAsync(request, then).catch(() => {}));
  const sendAlone = useOneAtATime(sendOne);
  return {
    mutate: inTurn ? sendOne : sendAlone,
    isPending,
    /** Request that is being sent. */
    variables: isPending ? variables : undefined,
    errorText: error && !isCancellation(error) ? wordFailure(error) : undefined,
  };
}
