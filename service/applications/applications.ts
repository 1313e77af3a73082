import { randomBytes } from 'node:crypto';
import { object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import { Refusal } from '../server/refusal.ts';
import { answerJson, type Context, type Sends } from '../server/routing.ts';
import type { Settings } from '../server/settings.ts';

/** The only registered application: a page of the service that plays all others. */
export const OUTSIDE_APPLICATION = {
  path: '/outside-application' as const,
  clientId: 'talent-map',
  client: { client_name: 'Talent Map' },
};

const waysBack = ({ port }: Settings) =>
  ['localhost', '127.0.0.1'].map((host) => `http://${host}:${port}${OUTSIDE_APPLICATION.path}`);

function checkClient(clientId: string): void {
  if (clientId !== OUTSIDE_APPLICATION.clientId) throw new Refusal(404, 'client_not_found');
}

export function readClient({ params }: Context<typeof paths.v1.oauth2.getClient>) {
  checkClient(params.clientId);
  return OUTSIDE_APPLICATION.client;
}

const anAnswer = object({
  client_id: string().required(),
  redirect_uri: string().required(),
  scope: string().required(),
  state: string(),
  // Digest of a secret that only the application knows.
  code_challenge: string()
    .matches(/^[\w-]{43}$/)
    .required(),
  code_challenge_method: string().oneOf<string>(['S256']).required(),
  consent: string().oneOf(['approve', 'deny']).required(),
});

/**
 * Answers with the address to go on to, outside "data". Only addresses that the application has registered
 * count.
 */
export async function answerApplication({ body, settings }: Context & Sends<typeof anAnswer>) {
  const { client_id, redirect_uri, state, consent } = await body(anAnswer);
  checkClient(client_id);
  if (!waysBack(settings).includes(redirect_uri)) {
    throw new Refusal(400, 'redirect_uri_not_allowed', 'The application has not registered this address.');
  }
  const wayBack = new URL(redirect_uri);
  if (consent === 'approve') wayBack.searchParams.set('code', randomBytes(32).toString('base64url'));
  else wayBack.searchParams.set('error', 'access_denied');
  if (state !== undefined) wayBack.searchParams.set('state', state);
  return answerJson({ redirect_uri: wayBack.href });
}
