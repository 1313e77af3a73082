import { queryOptions, useQuery } from '@tanstack/react-query';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';

/** Outside application that works with a member's data once the member agrees. */
export interface OAuthClient {
  client_name: string;
  logo_uri?: string;
  /** Address of the application's home page. */
  client_uri?: string;
}

/** Request for access, as it stands in the address of the consent page. */
export interface AccessRequest {
  responseType: string | null;
  clientId: string;
  redirectUri: string;
  scope: string;
  state: string | null;
  codeChallenge: string;
  codeChallengeMethod: string;
}

export const readAccessRequest = (query: URLSearchParams): AccessRequest => ({
  responseType: query.get('response_type'),
  clientId: query.get('client_id') ?? '',
  redirectUri: query.get('redirect_uri') ?? '',
  scope: query.get('scope') ?? 'read',
  state: query.get('state'),
  codeChallenge: query.get('code_challenge') ?? '',
  codeChallengeMethod: query.get('code_challenge_method') ?? 'S256',
});

/** Reason why a request can't be answered; undefined for a valid one. */
export function findFault(request: AccessRequest): string | undefined {
  if (request.responseType !== 'code') return 'Invalid response_type. Only "code" is supported.';
  if (!request.clientId) return 'Missing client_id parameter.';
  if (!request.redirectUri) return 'Missing redirect_uri parameter.';
  if (!request.codeChallenge) return 'Missing code_challenge parameter. PKCE is required.';
  if (request.codeChallengeMethod !== 'S256')
    return 'Invalid code_challenge_method. Only "S256" is supported.';
  return undefined;
}

const SCOPE_DESCRIPTIONS = new Map([
  ['read', { name: 'Read Access', description: 'View your meetings, notes, and team information' }],
  ['write', { name: 'Write Access', description: 'Create and modify meetings, notes, and settings' }],
  ['admin', { name: 'Admin Access', description: 'Full administrative access to your account and teams' }],
]);

/** Names and descriptions of the requested scopes, for people. */
export const describeScopes = (scope: string) =>
  [...new Set(scope.split(' '))]
    .filter(Boolean)
    .map(
      (word) =>
        SCOPE_DESCRIPTIONS.get(word) ?? { name: word, description: `Access to ${word} functionality` },
    );

const { getClient, authorize } = endpoints.v1.oauth2;

const oauthClientQuery = (clientId: string) =>
  queryOptions({
    queryKey: ['oauth-client', clientId],
    queryFn: async () => (await instance.get(getClient(clientId))).data.data,
  });

export const useGetOAuthClient = (clientId: string, isWanted: boolean) =>
  useQuery({ ...oauthClientQuery(clientId), enabled: isWanted });

/** Protocols whose addresses would run as code of this page instead of leading away from it. */
const CODE_PROTOCOLS = ['javascript:', 'data:'];

async function postOAuthAuthorize({ consent, ...request }: AccessRequest & { consent: 'approve' | 'deny' }) {
  const { data } = await instance.post(authorize, {
    client_id: request.clientId,
    redirect_uri: request.redirectUri,
    scope: request.scope,
    state: request.state ?? undefined,
    code_challenge: request.codeChallenge,
    code_challenge_method: request.codeChallengeMethod,
    consent,
  });
  const wayBack = URL.parse(data.redirect_uri);
  if (!wayBack || CODE_PROTOCOLS.includes(wayBack.protocol)) throw new Error('redirect_uri_not_allowed');
  window.location.assign(wayBack.href);
}

/** Sends the member's answer to the service, then leaves for the application with the service's reply. */
export const usePostOAuthAuthorize = () => useChange(postOAuthAuthorize);
