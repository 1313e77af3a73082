import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';

/** What travels through the outside system's consent page and back. */
export interface OAuthState {
  accountId?: string;
  teamId?: string;
  /** The connection's key. */
  type?: string;
  /** The page on which the connection was started. */
  originUrl?: string;
  extras?: Record<string, unknown>;
}

/** Undefined when it can't be read. */
export function parseOAuthState(text: string | null): OAuthState | undefined {
  if (text === null) return {};
  try {
    const state: unknown = JSON.parse(text);
    return typeof state === 'object' && state !== null && !Array.isArray(state) ? state : undefined;
  } catch {
    return undefined;
  }
}

/** Hands the code in the callback's address to the service, which connects with it. */
export async function registerOAuth(
  { type, accountId, teamId, extras = {} }: OAuthState,
  callback: string,
): Promise<void> {
  const { authorizeToken, slack } = endpoints.v1.oauth;
  const { searchParams: answer } = new URL(callback);
  const code = answer.get('code');
  if (type === 'slack') {
    const [redirectUrl] = callback.split('?');
    await instance.post(slack.authorizeSlackToken, { teamId: teamId ?? '', code: code ?? '', redirectUrl });
    return;
  }
  const request = { type, code, accountId, teamId, extras };
  if (type === 'salesloft') Object.assign(request, { teamId: null, extras: {} });
  if (type === 'zohoRecruit') {
    // Zoho's own server for this account.
    request.extras = { ...extras, accountsServer: answer.get('accounts-server') };
  }
  await instance.post(authorizeToken, request);
}
