import { memberPreferencesId, POLICY_VERSION, savePreferences } from '../preferences/preferences.ts';
import { hashAtStart, passwords } from '../server/passwords.ts';
import { accounts, memberships, roles, teams } from '../server/records.ts';
import { openSession, type Tokens } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import type { RoleName } from './predefined-roles.ts';
import { supplyRoles } from './supply-roles.ts';

interface NewMember {
  name: string;
  email: string;
  role: RoleName;
  password?: string;
  emailVerification?: boolean;
  /** When the membership began; now unless told. */
  since?: string;
}

export interface Member extends NewMember {
  accountId: string;
  teamId: string;
  /** Opens a session as if the member had signed in. */
  signIn(): Promise<Tokens>;
}

type Joining = Omit<NewMember, 'role' | 'password'> & { roleId: string };

/** Adds an account, or takes the one with this address, to a team. Gives its id. */
export function joinTeam(
  store: Store,
  teamId: string,
  { name, email, roleId, emailVerification = true, since = new Date().toISOString() }: Joining,
): string {
  const address = email.toLowerCase();
  const { $id: accountId } =
    store.first(accounts, { email: address }) ??
    store.insert(accounts, { name, email: address, emailVerification, registration: since, prefs: {} });
  store.insert(memberships, { teamId, accountId, roleId, inactive: false, $createdAt: since });
  return accountId;
}

/** Adds a member who has settled in: with a region and, if given, a password, and agreed to the terms. */
export function addMember(store: Store, teamId: string, member: NewMember): Member {
  return store.transaction(() => {
    const role = store.first(roles, { teamId, name: member.role });
    if (!role) throw new Error(`The team has no role "${member.role}"`);
    const now = new Date().toISOString();
    const accountId = joinTeam(store, teamId, { ...member, roleId: role.$id });
    if (member.password && !store.get(passwords, accountId)) {
      store.insert(passwords, { $id: accountId, ...hashAtStart(member.password) });
      store.update(accounts, accountId, { passwordUpdate: now });
    }
    store.update(accounts, accountId, {
      prefs: {
        defaultRegion: { code: 'US', name: 'United States', dialCode: '+1' },
        onboardingRegionSet: true,
        onboardingPasswordReset: store.get(passwords, accountId) !== undefined,
      },
    });
    const policyConsent = { version: POLICY_VERSION, lastAcceptedTerms: now.slice(0, 10) };
    savePreferences(store, memberPreferencesId(teamId, accountId), { policyConsent });
    return { ...member, accountId, teamId, signIn: () => openSession(store, accountId) };
  });
}

/** Makes a team with the predefined roles. The sample team and every test's own team begin here. */
export function makeTeam(store: Store, name: string): string {
  return store.transaction(() => {
    const team = store.insert(teams, { name });
    supplyRoles(store, team.$id);
    return team.$id;
  });
}
