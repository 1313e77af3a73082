import type { Account, Team } from '../../src/core/records.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { CallerIdNumber } from '../../src/telephony/caller-ids.ts';
import { kind, type Store, type Stored } from './store.ts';

/** The records that every area works with; an area's own kinds stand in its folder. */

export const accounts = kind<Omit<Account, '$id'>>('accounts');
export const teams = kind<Omit<Team, '$id'>>('teams');
export const meetings = kind<Omit<Meeting, keyof Stored>>('meetings');

/** An account's place in a team. */
export interface Membership {
  teamId: string;
  accountId: string;
  roleId: string;
  /** Suspended, which takes every right in the team. */
  inactive: boolean;
}

export const memberships = kind<Membership>('memberships');

/** All that it takes to name a member. */
export type MemberOfTeam = Pick<Membership, 'teamId' | 'accountId'>;

/** Whether the account still works in the team: it was neither removed nor suspended. */
export const isActiveMember = (store: Store, { teamId, accountId }: MemberOfTeam): boolean =>
  store.first(memberships, { teamId, accountId, inactive: false }) !== undefined;

export interface Role {
  teamId: string;
  name: string;
  description: string;
  /** Written out in full; "*" stands for all. */
  scopes: string[];
  type: 'predefined' | 'custom';
  /** A draft is not offered yet. */
  status: 'draft' | 'published';
  createdBy?: { name: string };
}

export const roles = kind<Role>('roles');

/** A number from which members call, and under which they are known; the team's own ones are of type "native". */
export type StoredCallerId = Omit<CallerIdNumber, '$id'> & {
  teamId: string;
  /** Only a number of the team can be nobody's. */
  accountId: string | null;
};

export const callerIds = kind<StoredCallerId>('caller-ids');
