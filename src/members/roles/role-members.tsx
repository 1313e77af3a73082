import { Chip, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../../core/account.tsx';
import { ErrorBox } from '../../ui/error-box.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { type Column, DataTable, LeadCell } from '../../ui/tables/data-table.tsx';
import { searchMembers, sortMembers } from '../find-members.ts';
import { MemberAvatar } from '../member-avatar.tsx';
import type { Role } from '../roles.ts';
import type { TeamMember } from '../team-members.ts';
import { MemberSearchWithDropdown } from './member-search-with-dropdown.tsx';

/** Most matches in the list; for fewer, members type another letter. */
const LISTED = 20;

const COLUMNS: Column<TeamMember>[] = [
  {
    label: 'Member Name',
    width: 'minmax(0, 1fr)',
    cell: ({ name, email }) => (
      <LeadCell picture={<MemberAvatar name={name} colorKey={email} />} name={name} text={email} />
    ),
  },
];

interface Props {
  role: Role;
  roles: Role[];
  team: TeamMember[];
  /** Members who are about to get the role. */
  chosenIds: string[];
  setChosenIds: (accountIds: string[]) => void;
  /** Reasons why members didn't get the role, by account. */
  reasons?: Map<string, string>;
}

/** The role's members, with a search for others who are to get it. */
export function RoleMembers({ role, roles, team, chosenIds, setChosenIds, reasons }: Props) {
  const { account } = useAccountContext();
  const [text, setText] = useState('');
  const byName = sortMembers(team, 'nameAsc');
  const holders = byName.filter(({ roleId }) => roleId === role.$id);
  const holderIds = holders.map(({ accountId }) => accountId);
  const found = searchMembers(byName, text);
  const chosen = byName.filter(({ accountId }) => chosenIds.includes(accountId));
  const toggle = (accountId: string) =>
    setChosenIds(
      chosenIds.includes(accountId)
        ? chosenIds.filter((other) => other !== accountId)
        : [...chosenIds, accountId],
    );

  return (
    <Stack component="section" sx={{ my: 3, gap: 2 }}>
      <PanelHead title="Members">
        <MemberSearchWithDropdown
          searchQuery={text}
          onSearchChange={setText}
          members={found.slice(0, LISTED)}
          selectedMemberIds={new Set([...holderIds, ...chosenIds])}
          // Members can't change their own role.
          fixedMemberIds={new Set([...holderIds, account?.$id ?? ''])}
          onToggleMember={toggle}
          roleDefinitions={roles}
        />
      </PanelHead>
      {found.length === 0 && (
        <Typography role="status" sx={{ overflowWrap: 'anywhere' }}>
          No team members found matching "{text}"
        </Typography>
      )}
      {chosen.length > 0 && (
        <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
          <Typography variant="body2">To be added:</Typography>
          {chosen.map(({ accountId, name, email }) => (
            <Chip
              key={accountId}
              label={name}
              avatar={<MemberAvatar name={name} colorKey={email} size={24} />}
              color={reasons?.has(accountId) ? 'error' : 'default'}
              variant="outlined"
              onDelete={() => toggle(accountId)}
            />
          ))}
        </Stack>
      )}
      {chosen.map(({ accountId, name }) => {
        const reason = reasons?.get(accountId);
        return reason && <ErrorBox key={accountId} privacyErrorCode={`${name}: ${reason}`} />;
      })}
      {holders.length > 0 ? (
        <DataTable label="Members" columns={COLUMNS} rows={holders} getKey={({ accountId }) => accountId} />
      ) : (
        <Typography color="textSecondary">
          Nobody has this role yet. Search your team for people to give it to, or invite others.
        </Typography>
      )}
    </Stack>
  );
}
