import { object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { accounts, isPassword, passwords, sessions } from '../records.ts';
import { Refusal } from '../refusal.ts';
import { anyone, del, post, type Route, signedIn } from '../routing.ts';
import { openSession, type Tokens } from '../sessions.ts';

const session = paths.v1.session;

function signedInAnswer(tokens: Tokens): Response {
  const headers = { 'x-access-token': tokens.access, 'x-refresh-token': tokens.refresh };
  return new Response(null, { status: 204, headers });
}

/** Signing in and out. */
export const shellRoutes: Route[] = [
  post(session.createEmailSession, anyone, async ({ store, request, body }) => {
    const { email, password } = await body(
      object({ email: string().trim().lowercase().required(), password: string().required() }),
    );
    const account = store.first(accounts, { email });
    const stored = account && store.get(passwords, account.$id);
    if (!stored || !isPassword(password, stored)) {
      throw new Refusal(401, 'unauthorized', 'The e-mail address or the password is wrong.');
    }
    return signedInAnswer(await openSession(store, account.$id, request.headers.get('user-agent') ?? ''));
  }),
  del(session.getCurrentSession, signedIn, ({ store, caller }) => {
    store.remove(sessions, caller.sessionId);
  }),
];
