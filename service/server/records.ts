import type { Account, Team } from '../../src/core/records.ts';
import { kind } from './store.ts';

/** The records that every area works with; an area's own kinds stand in its folder. */

export const accounts = kind<Omit<Account, '$id'>>('accounts');
export const teams = kind<Omit<Team, '$id'>>('teams');

/** A team member; `inactive` while suspended, which takes every right in the team. */
export const memberships = kind<{ teamId: string; accountId: string; roleId: string; inactive: boolean }>(
  'memberships',
);

export const roles = kind<{
  teamId: string;
  name: string;
  description: string;
  /** Written out in full; "*" stands for all. */
  scopes: string[];
  type: 'predefined' | 'custom';
  status: 'draft' | 'published';
  createdBy?: { name: string };
}>('roles');
