import type { TeamIntegrations } from '../src/integrations/team-integrations.ts';
import { kind, type Store } from './store.ts';

/** The outside systems that a team has connected, by their integration's key. */
export const connections = kind<{ teamId: string; key: string; type?: string }>('connections');

export function integrationsOf(store: Store, teamId: string, editable: boolean): TeamIntegrations {
  return Object.fromEntries(
    store
      .find(connections, { teamId })
      .map(({ $id, key, type }) => [
        key,
        { $id, connected: true, status: 'connected' as const, type, editable },
      ]),
  );
}

/** How a team has set up one integration, by the flag's key. */
export const integrationFlags = kind<{
  teamId: string;
  integration: string;
  values: Record<string, string>;
}>('integration-flags');
