import { mixed, object, string } from 'yup';
import type { paths } from '../../src/core/api/paths.ts';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import { Refusal } from '../server/refusal.ts';
import type { Asks, Context, Sends } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { endConnection } from './end-connection.ts';
import { fillTrackingSystem } from './fill-tracking-system.ts';
import { checkMayConnect, lacksTeamPart, setConnection } from './team-integrations.ts';

type Values = Record<string, unknown>;

/** Values as the form collected them, before the interface put them together for the outside system. */
function collected(type: string, apiKey: string, extras: Values): Values {
  if (type !== 'act') return { ...extras, apiKey };
  const [username, ...password] = Buffer.from(apiKey, 'base64').toString('latin1').split(':');
  return { ...extras, username, password: password.join(':') };
}

/**
 * Refuses incomplete values. There is no outside system to ask, so any complete ones connect. They are not
 * kept, since nothing here uses them.
 */
export function checkValues(type: string, values: Values): void {
  for (const { name, label, isOptional, options } of findPart(type)?.fields ?? []) {
    const value = values[name] ?? '';
    const isMissing = typeof value !== 'string' || (!isOptional && !value.trim());
    if (isMissing || (options && !options.some((option) => option.value === value))) {
      throw new Refusal(400, 'validation_error', `"${label}" is missing or wrong.`);
    }
  }
}

/** Connects a system. A tracking system that is new to the team brings its records. */
export function openConnection(
  store: Store,
  connection: { teamId: string; key: string; accountId: string },
): void {
  store.transaction(() => {
    setConnection(store, connection, 'connected');
    fillTrackingSystem(store, connection.teamId, connection.key);
  });
}

const isRecord = (value: unknown): value is Values =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

const aKey = object({
  type: string().required(),
  apiKey: string().defined(),
  extras: mixed(isRecord).required(),
});

type KeyPath = typeof paths.v1.teams.integrations.setIntegrationApiKey;

export async function connectByKey({
  store,
  caller,
  params: { teamId },
  body,
}: Context<KeyPath> & Sends<typeof aKey>) {
  const { type, apiKey, extras } = await body(aKey);
  checkMayConnect(caller, teamId, type);
  if (findPart(type)?.hasConsent) {
    throw new Refusal(400, 'validation_error', 'This system asks for consent on a page of its own.');
  }
  checkValues(type, collected(type, apiKey, extras));
  if (lacksTeamPart(store, teamId, type)) throw new Refusal(409, 'team_part_disconnected');
  openConnection(store, { teamId, key: type, accountId: caller.account.$id });
}

type RevokePath = typeof paths.v1.oauth.unregisterOAuth;

export function disconnect(context: Context<RevokePath> & Asks<'teamId'>): void {
  const teamId = context.query.get('teamId') ?? '';
  const { type } = context.params;
  checkMayConnect(context.caller, teamId, type);
  endConnection(context, type, teamId);
}
