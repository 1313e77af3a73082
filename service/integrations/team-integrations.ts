import type { TeamIntegrations } from '../../src/integrations/team-integrations.ts';
import type { Call } from '../server/routing.ts';
import { kind } from '../server/store.ts';

/** The outside systems that a team has connected, by their integration's key. */
export const connections = kind<{ teamId: string; key: string; type?: string }>('connections');

export function listIntegrations({ store, caller, params: { teamId } }: Call<'{teamId}'>): TeamIntegrations {
  const editable = caller.may(teamId, 'integrations.edit_team');
  const connected = store.find(connections, { teamId });
  return Object.fromEntries(
    connected.map(({ $id, key, type }) => [
      key,
      { $id, connected: true, status: 'connected' as const, type, editable },
    ]),
  );
}
