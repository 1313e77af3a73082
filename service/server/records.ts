import type { Account, Team } from '../../src/core/records.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { Role as ShownRole } from '../../src/members/roles.ts';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import { list } from './lists.ts';
import { field, kind, type Store, type Stored } from './store.ts';

// Records that every area works with; an area's own kinds stand in its folder.

export const accounts = kind<Omit<Account, '$id'>>('accounts');

/** Name by which colleagues know a member, also one who hasn't given any yet. */
export const nameOf = ({ name, email }: Pick<Account, 'name' | 'email'>): string => name || email;

export const teams = kind<Omit<Team, '$id'>>('teams');
export const meetings = kind<Omit<Meeting, keyof Stored>>('meetings', { isOfMeeting: true });

const GUESTS = `SELECT group_concat(value, char(10)) FROM json_each(data, '$.participants')
  WHERE value != ${field('hostName')}`;

/** Fields by which meetings are searched and counted. */
export const meetingList = list(
  meetings,
  {
    teamId: field('teamId'),
    startTime: field('startTime'),
    accountId: field('accountId'),
    private: field('private'),
    deletionId: field('deletionId'),
    status: field('status'),
    duration: field('duration'),
    tags: field('tags'),
    meetingTypeId: field('meetingTypeId'),
    externalContactId: field('externalContactId'),
    personIds: field('personIds'),
    participantCount: `json_array_length(data, '$.participants')`,
    sourceType: field('activeSource.type'),
    // The host has a filter of their own.
    searchText: `plain_letters(concat_ws(char(10), ${field('description')}, (${GUESTS})))`,
  },
  ['accountId', 'teamId', 'status', 'startTime', 'private', 'deletionId'],
);

/** Place of an account in a team. */
export interface Membership {
  teamId: string;
  accountId: string;
  roleId: string;
  /** True for a suspended member, who has no rights in the team. */
  inactive: boolean;
}

export const memberships = kind<Membership>('memberships');

/** Members of teams, in the order in which they came. */
export const membershipList = list(memberships, {
  teamId: field('teamId'),
  createdAt: field('"$createdAt"'),
  place: 'place',
  accountId: field('accountId'),
  roleId: field('roleId'),
});

/** Names and addresses of a team's members, in the order in which they came. There may be thousands. */
export const membersOf = (store: Store, teamId: string) =>
  store.query<{ $id: string; name: string; email: string }>(
    `SELECT records.id AS "$id", ifnull(${field('name')}, '') AS name, ifnull(${field('email')}, '') AS email
       FROM ${membershipList.table} AS member JOIN records ON kind = ? AND records.id = accountId
       WHERE teamId = ? ORDER BY createdAt, member.place`,
    accounts.name,
    teamId,
  );

export type MemberOfTeam = Pick<Membership, 'teamId' | 'accountId'>;

/** Whether the account belongs to the team, suspended or not. */
export const isMember = (store: Store, { teamId, accountId }: MemberOfTeam): boolean =>
  store.first(memberships, { teamId, accountId }) !== undefined;

/** Whether the account was neither removed from the team nor suspended. */
export const isActiveMember = (store: Store, { teamId, accountId }: MemberOfTeam): boolean =>
  store.first(memberships, { teamId, accountId, inactive: false }) !== undefined;

/** A team's role as it is stored; its members are found by their memberships. */
export type Role = Omit<ShownRole, '$id' | '$updatedAt' | 'members'> & { teamId: string };

export const roles = kind<Role>('roles');

/** Number from which members call, and under which they are known; the team's own ones are of type "native". */
export type StoredCallerId = Omit<CallerIdNumber, '$id'> & {
  teamId: string;
  /** Holder of the number; only a number of the team can have none. */
  accountId: string | null;
};

export const callerIds = kind<StoredCallerId>('caller-ids');
