import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { accounts, memberships, type Role, roles } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { addMember, joinTeam, type Member } from '../teams/make-team.ts';

/** Colleagues of the sample owner, with the days since they joined. */
const COLLEAGUES = [
  { name: 'Marcus Bell', role: 'Admin', days: 812 },
  { name: 'Priya Nair', role: 'Contributor', days: 640 },
  { name: 'Tom Becker', role: 'Contributor', days: 415 },
  { name: 'Sofia Lindqvist', role: 'Viewer', days: 120 },
  { name: 'Aaron Cole', role: 'Contributor', days: 702 },
] as const;

const SOURCERS = [
  { name: 'Grace Okafor', days: 530 },
  { name: 'Daniel Reyes', days: 301 },
  { name: 'Hanna Vogel', days: 288 },
  { name: 'Yuki Tanaka', days: 96 },
  { name: 'Isabelle Fournier', days: 12 },
];

type SampleRole = Pick<Role, 'name' | 'description' | 'status' | 'scopes'>;

const SOURCER: SampleRole = {
  name: 'Sourcer',
  description: 'Calls candidates and shares what they say, but leaves the settings alone.',
  status: 'published',
  scopes: [
    'meetings.view',
    'meetings.edit',
    'meetings.view_team',
    'members.view_team',
    'meeting-types.view',
    'shareable-pages.view',
    'shareable-pages.edit',
    'integrations.view',
    'settings:member.view',
    'settings:member.edit',
  ],
};

const INTERVIEWER: SampleRole = {
  name: 'Client Interviewer',
  description: '',
  status: 'draft',
  scopes: ['meetings.view', 'meetings.view_team'],
};

const DAY_MS = 24 * 60 * 60_000;

export const daysAgo = (days: number) => new Date(Date.now() - days * DAY_MS).toISOString();

const details = ({ name, days }: { name: string; days: number }) => ({
  name,
  email: `${name.toLowerCase().replace(' ', '.')}@noterra.example`,
  since: daysAgo(days),
});

/** Adds the owner's colleagues, the last one suspended. Gives those with a predefined role. */
export function addSampleColleagues(store: Store, teamId: string): Member[] {
  const colleagues = COLLEAGUES.map((colleague) =>
    addMember(store, teamId, { ...details(colleague), role: colleague.role }),
  );
  const suspended = store.first(memberships, { teamId, accountId: colleagues.at(-1)!.accountId });
  store.update(memberships, suspended!.$id, { inactive: true });

  const [sourcer] = [SOURCER, INTERVIEWER].map((role) =>
    store.insert(roles, { ...role, teamId, type: 'custom', createdBy: { name: 'Olivia Hart' } }),
  );
  for (const person of SOURCERS) joinTeam(store, teamId, { ...details(person), roleId: sourcer!.$id });
  return colleagues;
}

/** Adds a colleague who was just invited and has set nothing up. */
export function addSampleNewcomer(store: Store, teamId: string): void {
  const role = store.first(roles, { teamId, name: 'Contributor' })!;
  const accountId = joinTeam(store, teamId, {
    ...details({ name: 'Nora Winter', days: 0 }),
    roleId: role.$id,
  });
  const defaultRegion = { code: 'US', name: 'United States', dialCode: '+1' };
  store.update(accounts, accountId, { prefs: { defaultRegion } });
  savePreferences(store, memberPreferencesId(teamId, accountId), { onboardingRequested: true });
}
