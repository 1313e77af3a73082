import { isDeepStrictEqual } from 'node:util';
import { ALL_SCOPES } from '../../src/core/scope-catalogue.ts';
import { hasScopeWithHierarchy } from '../../src/core/scopes.ts';
import { type Role, roles } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { PREDEFINED_ROLES } from './predefined-roles.ts';

/** Gives a team the predefined roles as they stand in their table. Members keep theirs. */
export function supplyRoles(store: Store, teamId: string): void {
  for (const [name, { description, scopes }] of Object.entries(PREDEFINED_ROLES)) {
    const isOwner = scopes.some((scope) => scope === '*');
    const content: Pick<Role, 'description' | 'scopes'> = {
      description,
      scopes: isOwner ? ['*'] : ALL_SCOPES.filter((scope) => hasScopeWithHierarchy(scopes, scope)),
    };
    const known = store.first(roles, { teamId, name, type: 'predefined' });
    if (!known) store.insert(roles, { ...content, teamId, name, type: 'predefined', status: 'published' });
    else if (!isDeepStrictEqual({ ...known, ...content }, known)) store.update(roles, known.$id, content);
  }
}
