import { boolean, object } from 'yup';
import { calendarKeys, findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import type { OnboardingStatus } from '../../src/profile/onboarding-status.ts';
import { findConnection, isConnected, lacksTeamPart } from '../integrations/team-integrations.ts';
import { memberPreferencesId, preferencesOf, savePreferences } from '../preferences/preferences.ts';
import type { MemberContext, Sends } from '../server/routing.ts';
import { callerIdsOf } from '../telephony/caller-ids.ts';

/** Steps of the onboarding that a member has done, as the stored records tell. */
export function readOnboarding({ store, params: { teamId, accountId } }: MemberContext): OnboardingStatus {
  const hasOneOf = (keys: string[]) =>
    keys.some(
      (key) =>
        isConnected(findConnection(store, teamId, key, accountId)) && !lacksTeamPart(store, teamId, key),
    );
  return {
    onboardingRequested:
      preferencesOf(store, memberPreferencesId(teamId, accountId)).onboardingRequested === true,
    onboardingPhoneNumberConnected: callerIdsOf(store, teamId, accountId).length > 0,
    // A calling system that only the team has connected brings a member nothing yet.
    onboardingVoipConnected: hasOneOf(keysOf('voip').filter((key) => !findPart(key)?.isOfTeam)),
    onboardingAtsConnected: hasOneOf(keysOf('tracking')),
    onboardingCalendarConnected: hasOneOf(calendarKeys),
  };
}

const aRequest = object({ onboardingRequested: boolean().required() });

export async function requestOnboarding({
  store,
  params: { teamId, accountId },
  body,
}: MemberContext & Sends<typeof aRequest>) {
  const { onboardingRequested } = await body(aRequest);
  savePreferences(store, memberPreferencesId(teamId, accountId), { onboardingRequested });
}
