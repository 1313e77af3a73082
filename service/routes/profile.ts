import { paths } from '../../src/core/api/paths.ts';
import type { OnboardingStatus } from '../../src/profile/onboarding-status.ts';
import { answerPicture } from '../pictures.ts';
import { memberPreferencesId, preferences } from '../records.ts';
import { get, type Route, self, selfOr } from '../routing.ts';

/** The member's own data and how far the onboarding has come. */
export const profileRoutes: Route[] = [
  get(paths.v1.accounts.getProfilePicture, self, ({ files, params }) =>
    answerPicture(files, `accounts/${params.accountId}/picture`),
  ),
  get(
    paths.v1.teams.members.preferences.getOnboardingPreferences,
    selfOr('members.view_team'),
    ({ store, params }): OnboardingStatus => {
      const values =
        store.get(preferences, memberPreferencesId(params.teamId, params.accountId))?.values ?? {};
      return Object.fromEntries(Object.entries(values).filter(([key]) => key.startsWith('onboarding')));
    },
  ),
];
