import { paths } from '../../src/core/api/paths.ts';
import { get, member, type Route } from '../server/routing.ts';
import { readContact, readDeal, searchContacts } from './contacts.ts';
import { flagsOf } from './integration-flags.ts';
import { connections, listIntegrations } from './team-integrations.ts';
import { NOTE_ACTIONS, TRACKING_SYSTEM } from './tracking-system.ts';

const { getTeamIntegrations, integrations } = paths.v1.teams;

export const integrationRoutes: Route[] = [
  get(getTeamIntegrations, member, listIntegrations),
  get(integrations.useGetIntegrationsFlags, member, ({ store, params }) =>
    flagsOf(store, params.teamId, params.integrationType),
  ),
  get(integrations.contacts.getContacts, member, searchContacts),
  get(integrations.contacts.getContact, member, readContact),
  get(integrations.deals.getDealById, member, readDeal),
  get(integrations.activityTypes.getActivityTypes, member, ({ store, params: { teamId } }) =>
    store.first(connections, { teamId, key: TRACKING_SYSTEM }) ? NOTE_ACTIONS : [],
  ),
];
