import { paths } from '../../src/core/api/paths.ts';
import type { OnboardingStatus } from '../../src/profile/onboarding-status.ts';
import { memberPreferencesId, preferencesOf } from '../preferences/preferences.ts';
import { answerPicture } from '../server/pictures.ts';
import { type Call, get, post, type Route, self, selfOr } from '../server/routing.ts';
import { callsThroughTelnyx } from '../telephony/caller-ids.ts';
import { mailVerificationLink, verifyEmail } from './email-verification.ts';
import { makeReferralLink, readReferralLink } from './referral-link.ts';

const { accounts } = paths.v1;
const { getOnboardingPreferences } = paths.v1.teams.members.preferences;

/** How far the member's onboarding has come. */
function readOnboarding({ store, params }: Call<typeof getOnboardingPreferences>): OnboardingStatus {
  const values = preferencesOf(store, memberPreferencesId(params.teamId, params.accountId));
  return Object.fromEntries(Object.entries(values).filter(([key]) => key.startsWith('onboarding')));
}

const readPicture = ({ files, params }: Call<typeof accounts.getProfilePicture>) =>
  answerPicture(files, `accounts/${params.accountId}/picture`);

/** The account; only members who call through Telnyx get its credentials. */
const readAccount = ({ store, caller }: Call) => ({
  account: { ...caller.account, telnyx: callsThroughTelnyx(store, caller) || undefined },
});

export const profileRoutes: Route[] = [
  get(accounts.getAccountDetails, self, readAccount),
  get(accounts.getProfilePicture, self, readPicture),
  post(accounts.sendVerificationEmail, self, mailVerificationLink),
  post(accounts.updateVerification, self, verifyEmail),
  get(accounts.getPartnerStackReferralLink, self, readReferralLink),
  post(accounts.createPartnerStackReferralLink, self, makeReferralLink),
  get(getOnboardingPreferences, selfOr('members.view_team'), readOnboarding),
];
