import { randomInt } from 'node:crypto';
import { object, string } from 'yup';
import { LONGEST_MEMBER_NAME } from '../../src/core/text-limits.ts';
import { CODE_LENGTH, CODE_SECONDS, SHORTEST_PASSWORD } from '../../src/ui/form/password-rules.ts';
import { hasVisibleText } from '../../src/ui/text.ts';
import { aLine } from '../server/a-line.ts';
import { digest } from '../server/digest.ts';
import { sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import {
  hashPassword,
  isPassword,
  passwords,
  type StoredPassword,
  setPassword,
} from '../server/passwords.ts';
import { accounts } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, Sends } from '../server/routing.ts';
import { someOf } from '../server/some-of.ts';
import { kind } from '../server/store.ts';
import {
  checkWait,
  countWrongPassword,
  forgetWrongPasswords,
  type Trier,
} from '../sign-in/wrong-passwords.ts';

/** Latest code that was mailed to an account's owner, for one password; the id is the account's. */
const passwordCodes = kind<{
  digest: string;
  password: StoredPassword;
  mistakes: number;
  isUsed: boolean;
  /** Times at which recent codes were mailed, this one last. */
  mailedAt: number[];
}>('password-codes');

// Limits against guessing, within one code and by asking for ever new ones.
const MOST_MISTAKES = 5;
const MOST_CODES = 10;

const aNewPassword = string().min(SHORTEST_PASSWORD);

const isFresh = (mailedAt = 0) => Date.now() < mailedAt + CODE_SECONDS * 1000;

async function mailCode({ store, caller }: Context, newPassword: string): Promise<void> {
  const { $id, email } = caller.account;
  const recent = () => store.get(passwordCodes, $id)?.mailedAt.filter(isFresh) ?? [];
  if (recent().length >= MOST_CODES) throw new Refusal(429, 'too_many_requests');
  const password = await hashPassword(newPassword);
  const code = String(randomInt(10 ** CODE_LENGTH)).padStart(CODE_LENGTH, '0');
  store.transaction(() => {
    store.save(passwordCodes, $id, {
      digest: digest(code),
      password,
      mistakes: 0,
      isUsed: false,
      mailedAt: [...recent(), Date.now()],
    });
    sendMail(store, {
      to: email,
      ...mailTexts.passwordCode(code),
    });
  });
}

const aPasswordWithCode = object({ newPassword: aNewPassword.required(), otp: string() });

/** Mails a code for a new password or, with that code, sets the password. */
export async function setPasswordWithCode(context: Context & Sends<typeof aPasswordWithCode>): Promise<void> {
  const { store, caller, body } = context;
  const { newPassword, otp } = await body(aPasswordWithCode);
  if (otp === undefined) return mailCode(context, newPassword);

  const { $id } = caller.account;
  const mailed = store.get(passwordCodes, $id);
  const isRight =
    mailed !== undefined &&
    mailed.mistakes < MOST_MISTAKES &&
    isFresh(mailed.mailedAt.at(-1)) &&
    mailed.digest === digest(otp);
  if (!isRight || !(await isPassword(newPassword, mailed.password))) {
    store.update(passwordCodes, $id, ({ mistakes }) => ({ mistakes: mistakes + 1 }));
    throw new Refusal(400, 'invalid_or_expired_otp', 'This is not the code.');
  }
  store.transaction(() => {
    // The answer to the first time may have been lost, so the code is good as long as its password is the current one.
    const isCurrent = store.get(passwords, $id)?.hash === mailed.password.hash;
    if (mailed.isUsed && !isCurrent)
      throw new Refusal(400, 'invalid_or_expired_otp', 'This is not the code.');
    store.update(passwordCodes, $id, { isUsed: true, mailedAt: mailed.mailedAt.slice(-1) });
    if (!isCurrent) setPassword(store, $id, mailed.password, caller.sessionId);
  });
}

/** Refuses a wrong password, but never with 401, which would end the session. */
async function checkOldPassword({ store, caller }: Context, oldPassword: string): Promise<void> {
  const { $id } = caller.account;
  const stored = store.get(passwords, $id);
  if (!stored) throw new Refusal(400, 'password_not_set');
  const trier: Trier = `session ${caller.sessionId}`;
  checkWait(trier);
  countWrongPassword(trier);
  if (!(await isPassword(oldPassword, stored))) throw new Refusal(400, 'wrong_old_password');
  forgetWrongPasswords(trier);
}

const someDetails = object({
  name: aLine(LONGEST_MEMBER_NAME).test('visible', (text) => text === undefined || hasVisibleText(text)),
  oldPassword: string(),
  newPassword: aNewPassword,
}).test(...someOf('name', 'newPassword'));

/** Changes the account's name, its password, or both. */
export async function changeDetails(context: Context & Sends<typeof someDetails>): Promise<void> {
  const { store, caller, body } = context;
  const { name, oldPassword, newPassword } = await body(someDetails);
  if (newPassword !== undefined) await checkOldPassword(context, oldPassword ?? '');
  const password = newPassword === undefined ? undefined : await hashPassword(newPassword);
  store.transaction(() => {
    if (name !== undefined) store.update(accounts, caller.account.$id, { name });
    if (password) setPassword(store, caller.account.$id, password, caller.sessionId);
  });
}
