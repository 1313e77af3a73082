import { memberPreferencesId, POLICY_VERSION, savePreferences } from '../preferences/preferences.ts';
import { hashPassword, passwords } from '../server/passwords.ts';
import { accounts, memberships, roles, teams } from '../server/records.ts';
import { openSession, type Tokens } from '../server/sessions.ts';
import type { Store } from '../server/store.ts';
import { PREDEFINED_ROLES, type RoleName } from './predefined-roles.ts';

export interface NewMember {
  name: string;
  email: string;
  role: RoleName;
  password?: string;
  emailVerification?: boolean;
}

export interface Member extends NewMember {
  accountId: string;
  teamId: string;
  /** Opens a session as if the member had signed in. */
  signIn(): Promise<Tokens>;
}

/** Adds an account, or takes the one with this address, to a team. */
export function addMember(store: Store, teamId: string, member: NewMember): Member {
  return store.transaction(() => {
    const role = store.first(roles, { teamId, name: member.role });
    if (!role) throw new Error(`The team has no role "${member.role}"`);
    const email = member.email.toLowerCase();
    const now = new Date().toISOString();
    const account =
      store.first(accounts, { email }) ??
      store.insert(accounts, {
        name: member.name,
        email,
        emailVerification: member.emailVerification ?? true,
        registration: now,
        passwordUpdate: now,
        prefs: {
          defaultRegion: { code: 'US', name: 'United States', dialCode: '+1' },
          onboardingRegionSet: true,
          onboardingPasswordReset: true,
        },
      });
    if (member.password && !store.get(passwords, account.$id)) {
      store.insert(passwords, { $id: account.$id, ...hashPassword(member.password) });
    }
    store.insert(memberships, { teamId, accountId: account.$id, roleId: role.$id, inactive: false });
    const policyConsent = { version: POLICY_VERSION, lastAcceptedTerms: now.slice(0, 10) };
    savePreferences(store, memberPreferencesId(teamId, account.$id), { policyConsent });
    return { ...member, accountId: account.$id, teamId, signIn: () => openSession(store, account.$id) };
  });
}

/** Makes a team with the predefined roles. The sample team and every test's own team begin here. */
export function makeTeam(store: Store, name: string): string {
  return store.transaction(() => {
    const team = store.insert(teams, { name });
    for (const [role, scopes] of Object.entries(PREDEFINED_ROLES)) {
      store.insert(roles, {
        teamId: team.$id,
        name: role,
        description: '',
        scopes: [...scopes],
        type: 'predefined',
        status: 'published',
      });
    }
    return team.$id;
  });
}
