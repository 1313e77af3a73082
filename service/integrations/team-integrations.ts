import { findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import type { IntegrationConnection, TeamIntegrations } from '../../src/integrations/team-integrations.ts';
import { Refusal } from '../server/refusal.ts';
import { missingPermission, type TeamContext } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { kind, type Store } from '../server/store.ts';

/** The outside systems that a team has connected or had connected once, by their integration's key. */
export const connections = kind<{
  teamId: string;
  key: string;
  /** Set for what each member connects alone. */
  accountId?: string;
  /** Connected unless told. */
  status?: IntegrationConnection['status'];
}>('connections');

/** Narrows a search to the member's own, where the connection isn't the team's. */
export const ownerOf = (key: string, accountId?: string) => (findPart(key)?.isOfMember ? { accountId } : {});

export const findConnection = (store: Store, teamId: string, key: string, accountId?: string) =>
  store.first(connections, { teamId, key, ...ownerOf(key, accountId) });

/** Remembers how a connection stands. It stays on the team's list when it ends. */
export function setConnection(
  store: Store,
  { teamId, key, accountId }: { teamId: string; key: string; accountId: string },
  status: IntegrationConnection['status'],
): void {
  store.transaction(() => {
    const known = findConnection(store, teamId, key, accountId);
    if (known) store.update(connections, known.$id, { status });
    else if (status !== 'disconnected') {
      store.insert(connections, { teamId, key, ...ownerOf(key, accountId), status });
    }
  });
}

type Connection = Partial<Pick<IntegrationConnection, 'status'>>;

const statusOf = (connection?: Connection): IntegrationConnection['status'] =>
  connection ? (connection.status ?? 'connected') : 'disconnected';

/** Whether data flows. A system that still has to be set up is connected already. */
export const isConnected = (connection?: Connection): boolean =>
  ['connected', 'configuration_pending'].includes(statusOf(connection));

const mayEdit = (caller: Caller, teamId: string, key: string) =>
  caller.may(teamId, findPart(key)?.isOfTeam ? 'integrations.edit_team' : 'integrations.edit');

/** Lets in who may connect this integration of the team. */
export function checkMayConnect(caller: Caller, teamId: string, key: string): void {
  if (!caller.teams.has(teamId)) throw new Refusal(404, 'team_not_found');
  if (!findPart(key)) throw new Refusal(400, 'integration_unknown', 'There is no such integration.');
  if (!mayEdit(caller, teamId, key)) throw missingPermission();
}

export function listIntegrations({ store, caller, params: { teamId } }: TeamContext): TeamIntegrations {
  const known = store.find(connections, { teamId });
  return Object.fromEntries(
    keysOf().map((key) => {
      const { accountId } = ownerOf(key, caller.account.$id);
      const connection = known.find((one) => one.key === key && one.accountId === accountId);
      return [
        key,
        {
          $id: connection?.$id,
          connected: isConnected(connection),
          status: statusOf(connection),
          type: findPart(key)?.category === 'tracking' ? 'ats' : undefined,
          editable: mayEdit(caller, teamId, key),
        },
      ];
    }),
  );
}
