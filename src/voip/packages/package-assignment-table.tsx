import { Box, Chip, Stack, Tooltip } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import { MemberAvatar } from '../../members/member-avatar.tsx';
import { NoMembers } from '../../members/no-members.tsx';
import { getMemberRoleLabel, type Role, useRoles } from '../../members/roles.ts';
import type { TeamMember } from '../../members/team-members.ts';
import { TeamMembersTableFilters } from '../../members/team-members-table-filters.tsx';
import { useMemberFilters } from '../../members/use-member-filters.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { withoutFullChoice } from '../../ui/select-option.ts';
import { type Column, DataTable, LeadCell } from '../../ui/tables/data-table.tsx';
import { type CallingPackage, packageNames, packagesOf } from './calling-packages.ts';
import { PackageAssignmentDialog } from './package-assignment-dialog.tsx';

const NO_ROLES: Role[] = [];

interface Props {
  teamId: string;
  teamMembers: TeamMember[];
  packages: CallingPackage[];
}

/** Table of the team's members and their packages. */
export function PackageAssignmentTable({ teamId, teamMembers, packages }: Props) {
  const { data: roles = NO_ROLES } = useRoles(teamId);
  const { shown, filters } = useMemberFilters(teamMembers, roles);
  const [chosenPackages, setChosenPackages] = useState<string[]>([]);
  const [edited, setEdited] = useState<TeamMember>();
  const hasRoomForPackages = useMediaQuery('(min-width: 1100px)');

  const availablePackages = packageNames(packages);
  const selectedPackages = availablePackages.filter((name) => chosenPackages.includes(name));
  const rows = shown.filter(
    ({ accountId }) =>
      selectedPackages.length === 0 ||
      packagesOf(packages, accountId).some((name) => selectedPackages.includes(name)),
  );

  const packagesColumn: Column<TeamMember> = {
    label: 'Packages Assigned',
    width: 'minmax(0, 45fr)',
    cell: ({ accountId }) => <PackageChips names={packagesOf(packages, accountId)} />,
  };
  const columns: Column<TeamMember>[] = [
    {
      label: 'Member Name',
      width: 'minmax(0, 40fr)',
      cell: ({ name, email }) => <LeadCell picture={<MemberAvatar name={name} />} name={name} text={email} />,
    },
    {
      label: 'Roles',
      width: 'minmax(120px, 15fr)',
      from: 'sm',
      cell: ({ roleId }) => getMemberRoleLabel(roleId, roles),
    },
    ...(hasRoomForPackages ? [packagesColumn] : []),
    {
      label: 'Actions',
      isLabelHidden: true,
      width: '64px',
      align: 'center',
      cell: (member) => (
        <IconButtonTooltip title={`Edit packages of ${member.name}`} onClick={() => setEdited(member)}>
          <AppIcon icon="mdi:pencil-outline" />
        </IconButtonTooltip>
      ),
    },
  ];
  return (
    <>
      <Box sx={{ px: { xs: 2, sm: 3 } }}>
        <TeamMembersTableFilters
          {...filters}
          availablePackages={availablePackages}
          selectedPackages={selectedPackages.length > 0 ? selectedPackages : availablePackages}
          onPackagesChange={(chosen) => setChosenPackages(withoutFullChoice(chosen, availablePackages))}
        />
      </Box>
      {rows.length > 0 ? (
        <DataTable
          label="Team Member Package Assignments"
          columns={columns}
          rows={rows}
          getKey={({ accountId }) => accountId}
        />
      ) : (
        <NoMembers searchQuery={filters.searchQuery} />
      )}
      {edited && (
        <PackageAssignmentDialog
          teamId={teamId}
          member={edited}
          packages={packages}
          onClose={() => setEdited(undefined)}
        />
      )}
    </>
  );
}

const MOST_CHIPS = 2;

function PackageChips({ names }: { names: string[] }) {
  const others = names.slice(MOST_CHIPS);
  if (names.length === 0) return '–';
  return (
    <Stack direction="row" sx={{ gap: 0.5 }}>
      {names.slice(0, MOST_CHIPS).map((name) => (
        <Chip key={name} size="small" variant="outlined" label={name} />
      ))}
      {others.length > 0 && (
        <Tooltip title={<span style={{ whiteSpace: 'pre-line' }}>{others.join('\n')}</span>}>
          <Chip size="small" variant="outlined" label={`+${others.length}`} tabIndex={0} />
        </Tooltip>
      )}
    </Stack>
  );
}
