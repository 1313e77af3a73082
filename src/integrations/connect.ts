import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import { openConsentPage } from '../core/desktop-bridge.ts';
import { getSignedInAccountId } from '../core/session.ts';
import type { IntegrationPart } from './integration-catalog.ts';
import { toKeyRequest } from './key-request.ts';
import { connectionLists } from './team-integrations.ts';

/** Connection of a team; `type` is its key. */
interface ConnectionIds {
  teamId: string;
  type: string;
}

/** Values of a connection's form by the fields' names. */
export type ConnectionValues = Record<string, string>;

interface ConnectRequest {
  teamId: string;
  part: IntegrationPart;
  values: ConnectionValues;
}

const { oauth, teams } = endpoints.v1;

async function setIntegrationApiKey({ teamId, part, values }: ConnectRequest): Promise<void> {
  await instance.post(teams.integrations.setIntegrationApiKey(teamId), toKeyRequest(part.key, values));
}

/** Address of the outside system's consent page, which leads back to the current one. */
async function getOAuthInstallUrl({
  teamId,
  type,
  extras = {},
}: ConnectionIds & { extras?: ConnectionValues }): Promise<string> {
  const { data } = await instance.get(oauth.getOAuthInstallUrl, {
    params: {
      type,
      accountId: getSignedInAccountId() ?? '',
      teamId,
      originUrl: window.location.href,
      extras: JSON.stringify(extras),
    },
  });
  return data.url;
}

async function unregisterOAuth({ teamId, type }: ConnectionIds): Promise<void> {
  await instance.delete(oauth.unregisterOAuth(type), { params: { teamId } });
}

const refresh = ({ teamId }: { teamId: string }) => connectionLists(teamId);

/** Connects one part of an integration: by the values alone, or through the outside system's consent page. */
export function useConnect() {
  const byValues = useChange(setIntegrationApiKey, {
    success: 'Successfully connected integration',
    refresh,
  });
  const byConsent = useChange(async ({ teamId, part, values }: ConnectRequest) =>
    openConsentPage(await getOAuthInstallUrl({ teamId, type: part.key, extras: values })),
  );
  return {
    /** Calls `onSuccess` once it is connected, or on the way to the consent page. */
    connect: (request: ConnectRequest, onSuccess?: () => void) =>
      (request.part.hasConsent ? byConsent : byValues).mutate(request, { onSuccess }),
    isPending: byValues.isPending || byConsent.isPending,
  };
}

export const useDisconnect = () =>
  useChange(unregisterOAuth, { success: 'Disconnected integration successfully', refresh });
