import { matchPath } from 'react-router';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { appPaths } from '../core/app-paths.ts';
import { toRoutePath } from '../core/app-routes.ts';

/** Facts that travel through the outside system's consent page and back. */
interface OAuthState {
  accountId?: string;
  teamId?: string;
  /** Key of the connection. */
  type?: string;
  /** Page on which the connection was started. */
  originUrl?: string;
  extras?: Record<string, unknown>;
}

/** Reads the state; undefined when it is damaged. */
export function parseOAuthState(text: string | null): OAuthState | undefined {
  if (text === null) return {};
  try {
    const state: unknown = JSON.parse(text);
    return typeof state === 'object' && state !== null && !Array.isArray(state) ? state : undefined;
  } catch {
    return undefined;
  }
}

const INTEGRATION_CALLBACK = toRoutePath(appPaths.oauthIntegrationCallback);

/**
 * Hands the code in the callback's address to the service, which connects with it. The address may also name the
 * connection, for outside systems that bring no state back.
 */
export async function registerOAuth(state: OAuthState, callback: string): Promise<void> {
  const { authorizeToken, slack } = endpoints.v1.oauth;
  const { pathname, searchParams: answer } = new URL(callback);
  const { accountId, teamId, extras = {} } = state;
  const type = state.type ?? matchPath(INTEGRATION_CALLBACK, pathname)?.params.integrationId;
  const code = answer.get('code') ?? '';
  if (type === 'slack') {
    const [redirectUrl] = callback.split('?');
    await instance.post(slack.authorizeSlackToken, { teamId: teamId ?? '', code, redirectUrl });
    return;
  }
  const request = { type, code, accountId, teamId, extras };
  if (type === 'salesloft') Object.assign(request, { teamId: null, extras: {} });
  if (type === 'zohoRecruit') {
    // Address of Zoho's server for this account.
    request.extras = { ...extras, accountsServer: answer.get('accounts-server') };
  }
  await instance.post(authorizeToken, request);
}
