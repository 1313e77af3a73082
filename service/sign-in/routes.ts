import { randomUUID } from 'node:crypto';
import { parse, serialize } from 'hono/utils/cookie';
import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { appPaths } from '../../src/core/app-paths.ts';
import { SHORTEST_PASSWORD } from '../../src/ui/form/password-rules.ts';
import { digest } from '../server/digest.ts';
import { interfaceLink } from '../server/interface-link.ts';
import { sendMail } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { isSecret, issueSecret, redeemSecret } from '../server/one-time-secrets.ts';
import { hashAtStart, hashPassword, isPassword, passwords, setPassword } from '../server/passwords.ts';
import { accounts } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { anyone, type Context, del, post, type Sends, signedIn } from '../server/routing.ts';
import { openSession, sessions } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { checkWait, countWrongPassword, forgetWrongPasswords, type Trier } from './wrong-passwords.ts';

const { session } = paths.v1;

/** Mark of a browser in which a member has signed in. It opens nothing. */
const markOf = (store: Store, accountId: string) => digest(`${store.secret('known-browsers')} ${accountId}`);

const nameOfMark = (accountId: string) => `known-${accountId}`;

async function signIn({ store, request }: Context, accountId: string): Promise<Response> {
  const tokens = await openSession(store, accountId, request.headers.get('user-agent') ?? '');
  const headers = {
    'x-access-token': tokens.access,
    'x-refresh-token': tokens.refresh,
    'set-cookie': serialize(nameOfMark(accountId), markOf(store, accountId), {
      path: '/v1/sessions',
      httpOnly: true,
      sameSite: 'Strict',
      maxAge: 365 * 24 * 3600,
    }),
  };
  return new Response(null, { status: 204, headers });
}

const anEmail = object({ email: string().trim().lowercase().required() });

const NO_PASSWORD = hashAtStart(randomUUID());

const aPassword = anEmail.shape({ password: string().required() });

async function signInWithPassword(context: Context & Sends<typeof aPassword>): Promise<Response> {
  const { store, request, body } = context;
  const { email, password } = await body(aPassword);
  const found = store.first(accounts, { email });
  const marks = parse(request.headers.get('cookie') ?? '');
  const isKnown = found && marks[nameOfMark(found.$id)] === markOf(store, found.$id);
  const trier: Trier = isKnown ? `browser of ${found.$id}` : `stranger as ${digest(email)}`;
  checkWait(trier);
  const stored = found && store.get(passwords, found.$id);
  // Counted before it is known, as many may be tried at once.
  countWrongPassword(trier);
  // An unknown address takes as long as a known one.
  const sender = isKnown ? 'members' : 'strangers';
  const isRight = await isPassword(password, stored ?? NO_PASSWORD, sender);
  // Another one may have been set while this one waited for its turn.
  if (!isRight || !stored || store.get(passwords, found.$id)?.hash !== stored.hash) {
    throw new Refusal(401, 'unauthorized', 'The e-mail address or the password is wrong.');
  }
  forgetWrongPasswords(trier);
  return signIn(context, found.$id);
}

function signOut({ store, caller }: Context): void {
  store.remove(sessions, caller.sessionId);
}

async function mailLoginLink(context: Context & Sends<typeof anEmail>): Promise<void> {
  const { email } = await context.body(anEmail);
  const found = context.store.first(accounts, { email });
  if (!found) return;
  const token = issueSecret(context.store, 'sign-in', found.$id);
  if (!token) return;
  sendMail(context.store, {
    to: email,
    ...mailTexts.loginLink(),
    link: interfaceLink(context, appPaths.magicLink, { token }),
  });
}

const aToken = object({ token: string().required() });

async function signInWithLink(context: Context & Sends<typeof aToken>): Promise<Response> {
  const { token } = await context.body(aToken);
  return signIn(context, redeemSecret(context.store, 'sign-in', token));
}

async function mailPasswordLink(context: Context & Sends<typeof anEmail>): Promise<void> {
  const { email } = await context.body(anEmail);
  const found = context.store.first(accounts, { email });
  if (!found) return;
  const secret = issueSecret(context.store, 'password', found.$id);
  if (!secret) return;
  sendMail(context.store, {
    to: email,
    ...mailTexts.passwordLink(),
    link: interfaceLink(context, appPaths.resetPassword, { userId: found.$id, secret }),
  });
}

const aNewPassword = object({
  accountId: string().nullable(),
  secret: string().nullable(),
  password: string().min(SHORTEST_PASSWORD).required(),
});

async function replacePassword({ store, body }: Context & Sends<typeof aNewPassword>): Promise<void> {
  // A link that lost a part of its address is refused like one that is used up.
  const { accountId, secret, password } = await body(aNewPassword);
  const refuse = () => new Refusal(400, 'invalid_or_expired_otp');
  if (!isSecret(store, 'password', secret ?? '')) throw refuse();
  const hash = await hashPassword(password);
  store.transaction(() => {
    if (redeemSecret(store, 'password', secret ?? '') !== accountId) throw refuse();
    setPassword(store, accountId, hash);
  });
}

/** Routes for signing in and out, and for the mails that help people in. None tells which addresses are known. */
export const signInRoutes = [
  post(session.createEmailSession, anyone, signInWithPassword),
  del(session.getCurrentSession, signedIn, signOut),
  post(session.magicLinkRequest, anyone, mailLoginLink),
  post(session.verifyMagicLink, anyone, signInWithLink),
  post(session.resetPasswordRequest, anyone, mailPasswordLink),
  post(session.resetPasswordConfirmation, anyone, replacePassword),
];
