/*
 * Takes a connection between a team and another system out of use and mails the people concerned.
 * Whether a member ends it or the other system fails, the new status and the notices belong to one
 * transaction. Mails go out only if the connection was connected until then, so ending an idle one
 * tells nobody.
 */
import { appPaths } from '../../src/core/app-paths.ts';
import { INTEGRATION_SCOPES } from '../../src/core/scopes.ts';
import { findPart, toSlug } from '../../src/integrations/integration-catalog.ts';
import { notify } from '../preferences/notifications.ts';
import { interfaceLink } from '../server/interface-link.ts';
import type { MailText } from '../server/mail.ts';
import { mailTexts } from '../server/mail-texts.ts';
import { accounts, memberships } from '../server/records.ts';
import type { Context, Service } from '../server/routing.ts';
import { callerOf } from '../server/sessions.ts';
import { connections, findConnection, isConnected, setConnection } from './team-integrations.ts';

/**
 * A system that the catalog does not list goes by its key.
 */
const nameOf = (key: string) => findPart(key)?.integration ?? key;

interface Connection {
  teamId: string;
  key: string;
  /** Present only when each member connects the system alone. */
  accountId?: string;
}

/** Mails whoever works with a connection: its member, or everybody who may see the team's integrations. */
function tellUsers(
  service: Service,
  { teamId, key, accountId }: Connection,
  mail: MailText,
  exceptId?: string,
): void {
  const { store } = service;
  const link = interfaceLink(service, appPaths.settings.integration, {
    teamId,
    integrationName: toSlug(nameOf(key)),
  });
  // These are only candidates: a personal connection has one, a team's has its active memberships,
  // and the loop still drops some of them.
  const users = accountId ? [{ accountId }] : store.find(memberships, { teamId, inactive: false });
  for (const { accountId: userId } of users) {
    const account = store.get(accounts, userId);
    // Passes over a membership whose account no longer exists, and the person who acted.
    if (!account || account.$id === exceptId) continue;
    const user = callerOf(store, account);
    // One of the scopes is enough, but it must hold in this team.
    if (!INTEGRATION_SCOPES.some((scope) => user.may(teamId, scope))) continue;
    notify(store, { teamId, accountId: account.$id }, 'IntegrationValidationFailed', { ...mail, link });
  }
}

/** Ends a connection as one of its users wants it, and tells the others. */
export function endConnection(context: Context, key: string, teamId: string): void {
  const { store, caller } = context;
  const { $id: accountId, name, email } = caller.account;
  store.transaction(() => {
    // Looked up before the status is overwritten, because the check below asks what it was until
    // now.
    const connection = findConnection(store, teamId, key, accountId);
    setConnection(store, { teamId, key, accountId }, 'disconnected');
    if (!connection || !isConnected(connection)) return;
    const mail = mailTexts.integrationDisconnected(nameOf(key), name || email);
    // If the connection carries the caller's own account, its sole recipient is the one left out
    // here, so no mail goes out.
    tellUsers(context, connection, mail, accountId);
  });
}

/** Plays an outside system that no longer lets Noterra in. */
export function breakConnection(service: Service, connectionId: string): void {
  const { store } = service;
  store.transaction(() => {
    const connection = store.get(connections, connectionId);
    if (!connection || !isConnected(connection)) return;
    store.update(connections, connectionId, { status: 'error' });
    // Nobody is left out here, as no `exceptId` is passed.
    tellUsers(service, connection, mailTexts.integrationBroken(nameOf(connection.key)));
  });
}
