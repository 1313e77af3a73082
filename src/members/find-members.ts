import { containsText } from '../ui/text.ts';
import type { TeamMember } from './team-members.ts';
import type { MemberSortOrder } from './team-members-table-filters.tsx';

/** The members whose name or e-mail address contains the text, in any case. */
export function searchMembers<Member extends Pick<TeamMember, 'name' | 'email'>>(
  members: readonly Member[],
  text: string,
): readonly Member[] {
  const wanted = text.trim();
  if (!wanted) return members;
  return members.filter(({ name, email }) =>
    [name, email].some((field) => field && containsText(field, wanted)),
  );
}

const { compare } = new Intl.Collator();
const beginning = ({ $createdAt }: TeamMember) => Date.parse($createdAt);

const ORDERS: Record<MemberSortOrder, (a: TeamMember, b: TeamMember) => number> = {
  nameAsc: (a, b) => compare(a.name, b.name),
  nameDesc: (a, b) => compare(b.name, a.name),
  dateAsc: (a, b) => beginning(a) - beginning(b),
  dateDesc: (a, b) => beginning(b) - beginning(a),
};

export const sortMembers = (members: readonly TeamMember[], order: MemberSortOrder) =>
  members.toSorted(ORDERS[order]);
