import { object, string } from 'yup';
import { appPaths } from '../../src/core/app-paths.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { issueSecret, redeemSecret } from '../server/one-time-secrets.ts';
import { accounts } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context, Sends } from '../server/routing.ts';

export function mailVerificationLink(context: Context): void {
  const { $id: userId, email } = context.caller.account;
  const secret = issueSecret(context.store, 'email', userId);
  if (!secret) throw new Refusal(429, 'too_many_requests');
  sendMail(context.store, {
    to: email,
    ...mailTexts.emailVerification(),
    link: interfaceLink(context, appPaths.profile, { userId, secret }),
  });
}

const aSecret = object({ userId: string().required(), secret: string().required() });

export async function verifyEmail({ store, caller, body }: Context & Sends<typeof aSecret>): Promise<void> {
  const { userId, secret } = await body(aSecret);
  // The link may be opened again once the address is verified.
  if (userId === caller.account.$id && caller.account.emailVerification) return;
  // A link that another member opens stays valid for its owner.
  store.transaction(() => {
    if (redeemSecret(store, 'email', secret) !== userId || userId !== caller.account.$id) {
      throw new Refusal(400, 'invalid_or_expired_otp');
    }
    store.update(accounts, userId, { emailVerification: true });
  });
}
