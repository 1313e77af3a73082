import { findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import type { IntegrationConnection, TeamIntegrations } from '../../src/integrations/team-integrations.ts';
import { list } from '../server/lists.ts';
import { Refusal } from '../server/refusal.ts';
import { missingPermission, type TeamContext } from '../server/routing.ts';
import type { Caller } from '../server/sessions.ts';
import { type Condition, field, kind, type Store } from '../server/store.ts';

/** Connections of a team to outside systems, also those that have ended. */
export const connections = kind<{
  teamId: string;
  key: string;
  /** Present only when each member connects the system alone. */
  accountId?: string;
  /** Undefined means connected. */
  status?: IntegrationConnection['status'];
}>('connections');

/** Connections by their owner, who is nobody for those of the whole team: each member of a large team has some. */
export const connectionList = list(connections, {
  teamId: field('teamId'),
  accountId: field('accountId'),
  key: field('key'),
  place: 'place',
});

/** Match for the member's own connection, where the system is not connected for the whole team. */
export const ownerOf = (key: string, accountId?: string) => (findPart(key)?.isOfMember ? { accountId } : {});

/** Connection of the whole team, or of a member where each connects the system alone. Without one named, it's anybody's. */
export function findConnection(store: Store, teamId: string, key: string, accountId?: string) {
  const owner = findPart(key)?.isOfMember ? accountId : '';
  const wanted: Condition[] = [['teamId = ? AND key = ?', teamId, key]];
  if (owner !== undefined) wanted.push(['accountId = ?', owner]);
  return store.findPage(connectionList, wanted, { orderBy: 'place', limit: 1 })[0];
}

/** Stores a connection's status. It stays on the team's list when it ends. */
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

/** Whether data flows. That includes a system that still has to be set up. */
export const isConnected = (connection?: Connection): boolean =>
  ['connected', 'configuration_pending'].includes(statusOf(connection));

/** Whether a member's part lacks that of the team. It rests until the team's is connected again. */
export function lacksTeamPart(store: Store, teamId: string, key: string): boolean {
  const teamKey = findPart(key)?.teamKey;
  return teamKey !== undefined && !isConnected(findConnection(store, teamId, teamKey));
}

const mayEdit = (caller: Caller, teamId: string, key: string) =>
  caller.may(teamId, findPart(key)?.isOfTeam ? 'integrations.edit_team' : 'integrations.edit');

/** Refuses callers who may not connect this integration of the team. */
export function checkMayConnect(caller: Caller, teamId: string, key: string): void {
  if (!caller.teams.has(teamId)) throw new Refusal(404, 'team_not_found');
  if (!findPart(key)) throw new Refusal(400, 'integration_unknown', 'There is no such integration.');
  if (!mayEdit(caller, teamId, key)) throw missingPermission();
}

export function listIntegrations({ store, caller, params: { teamId } }: TeamContext): TeamIntegrations {
  const isShown: Condition = ["teamId = ? AND accountId IN ('', ?)", teamId, caller.account.$id];
  const known = store.findPage(connectionList, [isShown], { orderBy: 'place', limit: -1 });
  return Object.fromEntries(
    keysOf().map((key) => {
      const { accountId } = ownerOf(key, caller.account.$id);
      const connection = known.find((one) => one.key === key && one.accountId === accountId);
      const working = lacksTeamPart(store, teamId, key) ? undefined : connection;
      return [
        key,
        {
          $id: connection?.$id,
          connected: isConnected(working),
          status: statusOf(working),
          type: findPart(key)?.category === 'tracking' ? 'ats' : undefined,
          editable: mayEdit(caller, teamId, key),
        },
      ];
    }),
  );
}
