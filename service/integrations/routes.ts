import { paths } from '../../src/core/api/paths.ts';
import { get, member, type Route } from '../server/routing.ts';
import { readContact, readDeal, searchContacts } from './contacts.ts';
import { flagsOf } from './integration-flags.ts';
import { listIntegrations } from './team-integrations.ts';

const { getTeamIntegrations, integrations } = paths.v1.teams;

export const integrationRoutes: Route[] = [
  get(getTeamIntegrations, member, listIntegrations),
  get(integrations.useGetIntegrationsFlags, member, ({ store, params }) =>
    flagsOf(store, params.teamId, params.integrationType),
  ),
  get(integrations.contacts.getContacts, member, searchContacts),
  get(integrations.contacts.getContact, member, readContact),
  get(integrations.deals.getDealById, member, readDeal),
];
