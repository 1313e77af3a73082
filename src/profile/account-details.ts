/*
 * Changes an account's details and password through two endpoints. In both, the account ID goes
 * into the path and the remaining fields form the body. A password is set in two steps on the same
 * endpoint: a request without a code, then one with the code that was mailed.
 */
import { accountDetailsKey } from '../core/account.tsx';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { type ChangeOptions, useChange } from '../core/change.ts';
import { accountSessionsQuery } from './account-sessions.ts';

const { accounts } = endpoints.v1;

/** With a new password, other devices are signed out. */
const refresh = ({ accountId }: { accountId: string }) => [
  accountDetailsKey,
  accountSessionsQuery(accountId).queryKey,
];

interface AccountChange {
  accountId: string;
  name?: string;
  oldPassword?: string;
  newPassword?: string;
}

async function updateAccountDetails({ accountId, ...details }: AccountChange): Promise<void> {
  await instance.patch(accounts.updateAccountDetails(accountId), details);
}

/**
 * refresh comes after the spread, so options can't replace it.
 */
export const useUpdateAccountDetails = (options: Pick<ChangeOptions<AccountChange>, 'success'>) =>
  useChange(updateAccountDetails, { ...options, refresh });

interface NewPassword {
  accountId: string;
  newPassword: string;
  /** Code that was e-mailed for this password. */
  otp?: string;
}

/** Sets a new password. Without a code, it only e-mails one. */
async function updatePassword({ accountId, ...password }: NewPassword): Promise<void> {
  await instance.patch(accounts.updatePassword(accountId), password);
}

/**
 * Has no refresh, because the password hasn't changed yet at this step.
 */
export const useRequestPasswordCode = () =>
  useChange((password: Omit<NewPassword, 'otp'>) => updatePassword(password), {
    success: 'OTP sent to your email. Please check your inbox.',
  });

/**
 * Required makes the code mandatory, since a call without one would only send another e-mail.
 */
export const useSetPassword = () =>
  useChange((password: Required<NewPassword>) => updatePassword(password), {
    success: 'Password updated successfully!',
    refresh,
  });
