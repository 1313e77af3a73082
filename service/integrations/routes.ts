import { paths } from '../../src/core/api/paths.ts';
import { anyone, del, get, may, member, post, put, signedIn } from '../server/routing.ts';
import { connectByKey, disconnect } from './connect.ts';
import {
  answerConsent,
  askForConsent,
  connectByCode,
  connectSlackByCode,
  showConsentPage,
} from './consent.ts';
import { readContact, readDeal, searchContacts } from './contacts.ts';
import { flagsOf, setFlag } from './integration-flags.ts';
import { listIntegrations } from './team-integrations.ts';
import { activityTypesOf } from './tracking-system.ts';

const { getTeamIntegrations, integrations } = paths.v1.teams;
const { oauth } = paths.v1;

export const integrationRoutes = [
  get(getTeamIntegrations, member, listIntegrations),
  get(integrations.useGetIntegrationsFlags, member, ({ store, caller, params }) =>
    flagsOf(store, params.teamId, params.integrationType, caller.account.$id),
  ),
  put(integrations.flags.useUpdateIntegrationFlag, may('integrations.edit'), setFlag),

  // Handlers check the right here, since it depends on the system, and most paths don't name the team.
  post(integrations.setIntegrationApiKey, member, connectByKey),
  get(oauth.getOAuthInstallUrl, signedIn, askForConsent),
  post(oauth.authorizeToken, signedIn, connectByCode),
  post(oauth.slack.authorizeSlackToken, signedIn, connectSlackByCode),
  del(oauth.unregisterOAuth, signedIn, disconnect),

  get('/consent/{requestId}', anyone, showConsentPage),
  post('/consent/{requestId}', anyone, answerConsent),

  get(integrations.contacts.getContacts, member, searchContacts),
  get(integrations.contacts.getContact, member, readContact),
  get(integrations.deals.getDealById, member, readDeal),
  get(integrations.activityTypes.getActivityTypes, member, ({ store, params }) =>
    activityTypesOf(store, params.teamId),
  ),
];
