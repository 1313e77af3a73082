import { addMember, makeTeam } from './builders.ts';
import { accounts, hashPassword, isPassword, passwords } from './records.ts';
import type { Service } from './routing.ts';
import { makeDashboardSample } from './samples/dashboard.ts';
import { makeReviewSample } from './samples/review.ts';
import type { Store } from './store.ts';
import { callerIds } from './telephony.ts';

export const SAMPLE_OWNER = 'owner@noterra.example';

/** The sample owner's password: the one from the settings, else one made at first start. */
function samplePassword(store: Store): string {
  const made = Buffer.from(store.secret('sample-password'), 'base64').toString('base64url').slice(0, 12);
  return process.env.NOTERRA_SAMPLE_PASSWORD || made;
}

/**
 * Makes the team that a fresh installation shows, once. Gives the owner's password, or nothing when the
 * owner has chosen another one since.
 */
export async function makeSampleTeam(service: Service): Promise<string | undefined> {
  const { store } = service;
  const password = samplePassword(store);
  const owner = store.first(accounts, { email: SAMPLE_OWNER });
  if (owner) {
    if (process.env.NOTERRA_SAMPLE_PASSWORD) store.update(passwords, owner.$id, hashPassword(password));
    const stored = store.get(passwords, owner.$id);
    return stored && isPassword(password, stored) ? password : undefined;
  }
  const teamId = makeTeam(store, 'Harbour Talent');
  const newOwner = addMember(store, teamId, {
    name: 'Olivia Hart',
    email: SAMPLE_OWNER,
    role: 'Owner',
    password,
  });
  makeDashboardSample(store, newOwner);
  await makeReviewSample(service, newOwner);
  store.insert(callerIds, {
    teamId,
    accountId: newOwner.accountId,
    value: '+12025550143',
    type: 'callerId',
    scope: 'account',
  });
  addMember(store, makeTeam(store, 'Harbour Executive Search'), {
    name: 'Olivia Hart',
    email: SAMPLE_OWNER,
    role: 'Owner',
  });
  return password;
}
