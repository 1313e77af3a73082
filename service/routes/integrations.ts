import { paths } from '../../src/core/api/paths.ts';
import { flagsOf, integrationsOf } from '../integrations.ts';
import { get, member, type Route } from '../routing.ts';

export const integrationRoutes: Route[] = [
  get(paths.v1.teams.getTeamIntegrations, member, ({ store, caller, params: { teamId } }) =>
    integrationsOf(store, teamId, caller.may(teamId, 'integrations.edit_team')),
  ),
  get(paths.v1.teams.integrations.useGetIntegrationsFlags, member, ({ store, params }) =>
    flagsOf(store, params.teamId, params.integrationType),
  ),
];
