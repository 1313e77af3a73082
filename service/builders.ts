import {
  accounts,
  hashPassword,
  memberPreferencesId,
  memberships,
  POLICY_VERSION,
  passwords,
  preferences,
  roles,
  savePreferences,
  teams,
} from './records.ts';
import { openSession, type Tokens } from './sessions.ts';
import type { Store } from './store.ts';

/** The roles that every team has from the start, with their scopes written out. */
export const PREDEFINED_ROLES = {
  Owner: ['*'],
  Admin: [
    'meetings.delete',
    'meetings.delete_team',
    'meetings:private.edit',
    'members.delete_team',
    'meeting-types.delete',
    'meeting-types.delete_team',
    'meeting-types:team-wide.edit',
    'branding.edit_team',
    'analytics.view',
    'analytics.view_all',
    'shareable-pages.delete',
    'shareable-pages.delete_team',
    'integrations.edit',
    'integrations.edit_team',
    'settings:member.edit',
    'settings:team.edit',
    'billing.edit',
  ],
  Contributor: [
    'meetings.delete',
    'meetings.view_team',
    'meetings:private.edit',
    'members.view_team',
    'meeting-types.delete',
    'meeting-types.view_team',
    'branding.view_team',
    'analytics.view',
    'shareable-pages.delete',
    'shareable-pages.view_team',
    'integrations.edit',
    'integrations.view_team',
    'settings:member.edit',
    'settings:team.view',
  ],
  Viewer: [
    'meetings.view',
    'meetings.view_team',
    'members.view_team',
    'meeting-types.view',
    'meeting-types.view_team',
    'branding.view_team',
    'analytics.view',
    'shareable-pages.view',
    'shareable-pages.view_team',
    'integrations.view',
    'settings:member.view',
  ],
} as const;

export type RoleName = keyof typeof PREDEFINED_ROLES;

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
    store.insert(preferences, { $id: team.$id, values: {} });
    return team.$id;
  });
}
