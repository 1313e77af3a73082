import { useMutation, useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect, useRef } from 'react';
import { useSearchParams } from 'react-router';
import { accountDetailsQuery, useAccountContext } from '../core/account.tsx';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { isRefusedForGood } from '../core/api/errors.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../ui/time-lock.ts';

/** Waiting time before another verification link can be e-mailed. All screens that offer one share it. */
export const VERIFICATION_LOCK = { key: 'verificationEmailTimer', seconds: 300 };

/** Message for a link that will never work again, or that was mailed to another account. */
const LINK_REFUSED = 'This link is no longer valid. Please send yourself a new verification email.';

async function sendVerificationEmail({ accountId }: { accountId: string }): Promise<void> {
  await instance.post(endpoints.v1.accounts.sendVerificationEmail(accountId));
}

/** E-mails the link. Further requests are ignored while one is under way. */
function useSendVerificationEmail() {
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const mutationKey = ['send-verification-email'];
  const { mutate, ...mutation } = useMutation({
    mutationKey,
    mutationFn: sendVerificationEmail,
    onError: (error) => showAlert(formatErrorMessage(error), 'error'),
  });
  const mutateOnce: typeof mutate = (...call) => {
    if (queryClient.isMutating({ mutationKey }) === 0) mutate(...call);
  };
  return { ...mutation, mutate: mutateOnce };
}

/**
 * The button's action and state for e-mailing a verification link. Once it is sent, no screen offers another
 * until the waiting time is over.
 */
export function useVerificationMail(accountId: string, success: string) {
  const { showAlert } = useAlertContext();
  const { mutate, isPending } = useSendVerificationEmail();
  const lock = useSessionStorageWithTimeout(VERIFICATION_LOCK.key, VERIFICATION_LOCK.seconds);
  // The link opens in another window. Whoever comes back from there finds the address verified here too.
  useQuery({ ...accountDetailsQuery(), refetchOnWindowFocus: 'always' });
  const onSuccess = () => {
    showAlert(success, 'success');
    lock.startTimer();
  };
  return {
    sendMail: () => mutate({ accountId }, { onSuccess }),
    isPending,
    /** Text with the time left; undefined once another link can be sent. */
    waitingText: lock.timeoutPassed ? undefined : `Resend email in ${formatTimeLeft(lock.timeLeft)}`,
  };
}

async function updateVerification({
  accountId,
  ...link
}: {
  accountId: string;
  userId: string;
  secret: string;
}): Promise<void> {
  await instance.post(endpoints.v1.accounts.updateVerification(accountId), link);
}

/** Completes the verification when the address has the parameters of an e-mailed link. */
export function useEmailVerificationLink(): void {
  const { showAlert } = useAlertContext();
  const { account, fetchAccount } = useAccountContext();
  const accountId = account?.$id;
  const [query, setQuery] = useSearchParams();
  const userId = query.get('userId');
  const secret = query.get('secret');
  const sent = useRef<string>(undefined);

  useEffect(() => {
    if (!accountId || !userId || !secret || sent.current === secret) return;
    sent.current = secret;
    const verify = async () => {
      try {
        await updateVerification({ accountId, userId, secret });
        await fetchAccount();
        showAlert('Email verified successfully', 'success');
      } catch (error) {
        console.error('The e-mail address was not verified:', error);
        showAlert(
          isRefusedForGood(error) ? LINK_REFUSED : 'Error verifying your email, please try again later.',
          'error',
        );
      }
      setQuery({}, { replace: true });
    };
    verify();
  }, [accountId, userId, secret, fetchAccount, showAlert, setQuery]);
}
