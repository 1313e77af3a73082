import { paths } from '../../src/core/api/paths.ts';
import type { OnboardingStatus } from '../../src/profile/onboarding-status.ts';
import { memberPreferencesId, preferences } from '../records.ts';
import { get, type Route, selfOr, signedIn } from '../routing.ts';

const pictureName = (accountId: string) => `accounts/${accountId}/picture`;

/** The member's own data and how far the onboarding has come. */
export const profileRoutes: Route[] = [
  get(paths.v1.accounts.getProfilePicture, signedIn, async ({ files, params }) => {
    const name = pictureName(params.accountId);
    if (!(await files.exists(name))) return new Response('');
    return new Response(new Uint8Array(await files.read(name)), { headers: { 'Content-Type': 'image/png' } });
  }),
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
