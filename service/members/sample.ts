import { memberships } from '../server/records.ts';
import type { Store } from '../server/store.ts';
import { addMember, type Member } from '../teams/make-team.ts';

const COLLEAGUES = [
  { name: 'Marcus Bell', role: 'Admin' },
  { name: 'Priya Nair', role: 'Contributor' },
  { name: 'Tom Becker', role: 'Contributor' },
  { name: 'Sofia Lindqvist', role: 'Viewer' },
  { name: 'Aaron Cole', role: 'Contributor' },
] as const;

/** The owner's colleagues in several roles, the last one suspended. */
export function addSampleColleagues(store: Store, teamId: string): Member[] {
  const colleagues = COLLEAGUES.map(({ name, role }) =>
    addMember(store, teamId, {
      name,
      role,
      email: `${name.toLowerCase().replace(' ', '.')}@noterra.example`,
    }),
  );
  const suspended = store.first(memberships, { teamId, accountId: colleagues.at(-1)!.accountId });
  store.update(memberships, suspended!.$id, { inactive: true });
  return colleagues;
}
