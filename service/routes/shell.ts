import { randomUUID } from 'node:crypto';
import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { sendMail } from '../mail.ts';
import { issueSecret, redeemSecret } from '../one-time-secrets.ts';
import { outboxPage } from '../outbox.ts';
import { accounts, hashPassword, isPassword, passwords, sessions, setPassword } from '../records.ts';
import { Refusal } from '../refusal.ts';
import { anyone, type Call, del, get, post, type Route, self, signedIn } from '../routing.ts';
import { endSessions, openSession } from '../sessions.ts';
import { kind } from '../store.ts';

const { session, accounts: account } = paths.v1;

/** The links that members share to recommend Noterra; the id is the account's. */
const referralLinks = kind<{ url: string }>('referral-links');

async function signIn({ store, request }: Pick<Call, 'store' | 'request'>, accountId: string) {
  const tokens = await openSession(store, accountId, request.headers.get('user-agent') ?? '');
  const headers = { 'x-access-token': tokens.access, 'x-refresh-token': tokens.refresh };
  return new Response(null, { status: 204, headers });
}

/** An address of the interface, in the form in which the caller has it open. */
function interfaceLink(
  { request, settings }: Pick<Call, 'request' | 'settings'>,
  path: string,
  query: object,
) {
  const [first = '', ...others] = settings.interfaceOrigins;
  const origin = others.find((other) => other === request.headers.get('origin')) ?? first;
  return `${origin}${path}?${new URLSearchParams({ ...query })}`;
}

const anEmail = object({ email: string().trim().lowercase().required() });

const NO_PASSWORD = hashPassword(randomUUID());

/** Signing in and out, and the mails that help people in. Nobody learns here which addresses are known. */
export const shellRoutes: Route[] = [
  get(
    '/outbox',
    anyone,
    async ({ store }) =>
      new Response(String(await outboxPage(store)), {
        headers: { 'Content-Type': 'text/html; charset=utf-8' },
      }),
  ),

  post(session.createEmailSession, anyone, async (call) => {
    const { store, body } = call;
    const { email, password } = await body(anEmail.shape({ password: string().required() }));
    const found = store.first(accounts, { email });
    const stored = found && store.get(passwords, found.$id);
    // An unknown address takes as long as a known one.
    if (!isPassword(password, stored ?? NO_PASSWORD) || !stored) {
      throw new Refusal(401, 'unauthorized', 'The e-mail address or the password is wrong.');
    }
    return signIn(call, found.$id);
  }),
  del(session.getCurrentSession, signedIn, ({ store, caller }) => {
    store.remove(sessions, caller.sessionId);
  }),

  post(session.magicLinkRequest, anyone, async (call) => {
    const { email } = await call.body(anEmail);
    const found = call.store.first(accounts, { email });
    if (!found) return;
    const token = issueSecret(call.store, 'sign-in', found.$id);
    sendMail(call.store, {
      to: email,
      subject: 'Your login link for Noterra',
      text: 'Open this link to log in. It works once, within the next 15 minutes.',
      link: interfaceLink(call, '/auth/magic-link', { token }),
    });
  }),
  post(session.verifyMagicLink, anyone, async (call) => {
    const { token } = await call.body(object({ token: string().required() }));
    return signIn(call, redeemSecret(call.store, 'sign-in', token));
  }),

  post(session.resetPasswordRequest, anyone, async (call) => {
    const { email } = await call.body(anEmail);
    const found = call.store.first(accounts, { email });
    if (!found) return;
    const secret = issueSecret(call.store, 'password', found.$id);
    sendMail(call.store, {
      to: email,
      subject: 'Reset your Noterra password',
      text: 'Open this link to choose a new password. It works once, within the next hour.',
      link: interfaceLink(call, '/reset-password', { userId: found.$id, secret }),
    });
  }),
  post(session.resetPasswordConfirmation, anyone, async ({ store, body }) => {
    // A link that lost a part of its address is refused like one that is used up.
    const { accountId, secret, password } = await body(
      object({
        accountId: string().nullable(),
        secret: string().nullable(),
        password: string().min(8).required(),
      }),
    );
    store.transaction(() => {
      if (redeemSecret(store, 'password', secret ?? '') !== accountId) {
        throw new Refusal(400, 'invalid_or_expired_otp');
      }
      setPassword(store, accountId, password);
      endSessions(store, accountId);
    });
  }),

  post(account.sendVerificationEmail, self, (call) => {
    const { $id: userId, email } = call.caller.account;
    const secret = issueSecret(call.store, 'email', userId);
    sendMail(call.store, {
      to: email,
      subject: 'Verify your e-mail address',
      text: 'Open this link in the browser in which you use Noterra. It works once, within the next day.',
      link: interfaceLink(call, '/app/profile', { userId, secret }),
    });
  }),
  post(account.updateVerification, self, async ({ store, caller, body }) => {
    const { userId, secret } = await body(
      object({ userId: string().required(), secret: string().required() }),
    );
    // A link that another member opens stays good for its owner.
    store.transaction(() => {
      if (redeemSecret(store, 'email', secret) !== userId || userId !== caller.account.$id) {
        throw new Refusal(400, 'invalid_or_expired_otp');
      }
      store.update(accounts, userId, { emailVerification: true });
    });
  }),

  get(account.getPartnerStackReferralLink, self, ({ store, caller }) => ({
    url: store.get(referralLinks, caller.account.$id)?.url,
  })),
  post(account.createPartnerStackReferralLink, self, (call) => {
    const { store, caller } = call;
    const { $id } = caller.account;
    return store.transaction(() => {
      const known = store.get(referralLinks, $id);
      const url = known?.url ?? interfaceLink(call, '/', { referral: $id.slice(-8) });
      if (!known) store.insert(referralLinks, { $id, url });
      return { url };
    });
  }),
];
