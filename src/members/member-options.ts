import { useMemo } from 'react';
import { useAccountContext } from '../core/account.tsx';
import type { SelectOption } from '../ui/select-option.ts';
import { type TeamMember, useListTeamMembers } from './team-members.ts';

/** Most members that a menu offers. */
export const MEMBER_OPTIONS_LIMIT = 500;

export function toMemberOptions(members: TeamMember[], ownId: string | undefined): SelectOption[] {
  const label = ({ accountId, name, inactive }: TeamMember) => {
    if (accountId === ownId) return `${name} (You)`;
    return inactive ? `${name} (Inactive)` : name;
  };
  const isOwn = (member: TeamMember) => Number(member.accountId === ownId);
  return members
    .toSorted((a, b) => isOwn(b) - isOwn(a))
    .map((member) => ({ label: label(member), value: member.accountId }));
}

/** A team's members as options, the signed-in one first. */
export function useMemberOptions(teamId: string | undefined): SelectOption[] {
  const { account } = useAccountContext();
  const { data } = useListTeamMembers(teamId, 0, MEMBER_OPTIONS_LIMIT);
  return useMemo(() => toMemberOptions(data?.memberships ?? [], account?.$id), [data, account]);
}
