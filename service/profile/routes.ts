import { paths } from '../../src/core/api/paths.ts';
import { keepVoiceSample } from '../hearing/voice-samples.ts';
import { answerPicture, PICTURE_BOUND, readPicture } from '../server/pictures.ts';
import {
  type Context,
  del,
  get,
  ownMembership,
  patch,
  post,
  type SendsForm,
  self,
  signedIn,
} from '../server/routing.ts';
import { callsThroughTelnyx } from '../telephony/caller-ids.ts';
import { changeDetails, setPasswordWithCode } from './account-changes.ts';
import { endSession, listSessions, readCurrentSession } from './devices.ts';
import { mailVerificationLink, verifyEmail } from './email-verification.ts';
import { readOnboarding, requestOnboarding } from './onboarding.ts';
import { makeReferralLink, readReferralLink } from './referral-link.ts';
import { listRegions, setRegion } from './regions.ts';

const { accounts, functions, regions, session, teams } = paths.v1;

const pictureOf = ({ caller }: Context) => `accounts/${caller.account.$id}/picture`;

async function keepPicture(context: Context & SendsForm): Promise<void> {
  const { picture } = await readPicture(context, 'profilePicture');
  await context.files.write(pictureOf(context), picture);
}

/** The account, with Telnyx credentials only for members who call through it. */
const readAccount = ({ store, caller }: Context) => ({
  account: { ...caller.account, telnyx: callsThroughTelnyx(store, caller) || undefined },
});

export const profileRoutes = [
  get(accounts.getAccountDetails, self, readAccount),
  patch(accounts.updateAccountDetails, self, changeDetails),
  patch(accounts.updatePassword, self, setPasswordWithCode),
  get(accounts.getProfilePicture, self, (context) => answerPicture(context.files, pictureOf(context))),
  post(accounts.uploadProfilePicture, self, keepPicture, PICTURE_BOUND),
  del(accounts.deleteProfilePicture, self, (context) => context.files.remove(pictureOf(context))),
  get(accounts.getAccountSession, self, listSessions),
  del(accounts.sessions.deleteSession, self, endSession),
  get(session.getCurrentSession, signedIn, readCurrentSession),
  post(accounts.sendVerificationEmail, self, mailVerificationLink),
  post(accounts.updateVerification, self, verifyEmail),
  get(accounts.getPartnerStackReferralLink, self, readReferralLink),
  post(accounts.createPartnerStackReferralLink, self, makeReferralLink),
  get(regions.getRegions, signedIn, listRegions),
  post(functions.setDefaultAccountRegion, signedIn, setRegion),
  // The limit is above that of the route itself, which refuses large samples with a code of its own.
  post(functions.storeVoiceBiometrics, signedIn, keepVoiceSample, { megabytes: 2 }),
  get(teams.members.preferences.getOnboardingPreferences, ownMembership, readOnboarding),
  post(teams.members.setOnboardingRequested, ownMembership, requestOnboarding),
];
