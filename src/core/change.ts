import { type MutateOptions, type QueryKey, useMutation, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { type AlertSeverity, useAlertContext } from '../ui/alerts.tsx';
import { isCancellation } from '../ui/debounce.ts';
import { ChangedMeanwhile, formatErrorMessage } from '../ui/error-texts.ts';
import { Logger } from '../ui/logger.ts';
import { useOneAtATime } from '../ui/use-one-at-a-time.ts';

export interface ChangeOptions<Request, Result = unknown> {
  /** Told once the change has succeeded and what it touches has been read again. */
  success?: string | ((request: Request, result: Result) => string | undefined);
  /** Of the text above. */
  severity?: AlertSeverity;
  /** Takes the place of the usual words for the reason, except where a colleague's change was the reason. */
  failure?: string | ((reason: Error) => string);
  /** Where the keys begin of all that is read again, also after a failure: its answer alone may have been lost. */
  refresh?: (request: Request) => readonly QueryKey[];
  /** The screen shows `errorText` itself. An alert tells of the failure only when the screen is gone by then. */
  showsError?: boolean;
  /** Changes with the same name here wait for each other, and none is left out. */
  inTurn?: string;
}

/**
 * Sends a change and tells what came of it. While one is under way, `mutate` does nothing; it never fails, and
 * calls its own handlers only while the screen is there.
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
    return typeof failure === 'function' ? failure(reason) : failure;
  };
  /** The last refusal because of a colleague's change. The next try gets it, and may then replace that change. */
  const refusal = useRef<ChangedMeanwhile>(undefined);
  const isOnScreen = useRef(false);
  useEffect(() => {
    isOnScreen.current = true;
    return () => {
      isOnScreen.current = false;
    };
  }, []);

  const readAgain = (request: Request) =>
    Promise.all(
      (refresh?.(request) ?? []).map(async (queryKey) => {
        // Otherwise a first read that is still under way would be taken for the new one.
        await queryClient.cancelQueries({ queryKey, predicate: ({ state }) => state.data === undefined });
        await queryClient.invalidateQueries({ queryKey });
      }),
    );
  const { mutateAsync, isPending, variables, error } = useMutation({
    mutationFn: (request: Request) => send(request, refusal.current),
    scope: inTurn ? { id: inTurn } : undefined,
    onSuccess: async (result, request) => {
      await readAgain(request);
      const text = typeof success === 'function' ? success(request, result) : success;
      if (text) showAlert(text, severity);
    },
    onError: (reason, request) => {
      // Whoever called it off knows.
      if (isCancellation(reason)) return;
      if (reason instanceof ChangedMeanwhile) refusal.current = reason;
      Logger.error(reason);
      void readAgain(request);
      if (!showsError || !isOnScreen.current) showAlert(wordFailure(reason), 'error');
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
    /** What is being sent. */
    variables: isPending ? variables : undefined,
    errorText: error ? wordFailure(error) : undefined,
  };
}
