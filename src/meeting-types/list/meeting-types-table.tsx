import { Box, Checkbox, Chip, IconButton, Typography } from '@mui/material';
import type { TeamMember } from '../../members/team-members.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getShortDate } from '../../ui/dates.ts';
import { type Column, DataTable, LeadCell } from '../../ui/tables/data-table.tsx';
import { HANDLE_PROPS, useDragOrder } from '../../ui/tables/drag-order.ts';
import { capitalizeFirstLetter } from '../../ui/text.ts';
import { useResponsive } from '../../ui/use-responsive.ts';
import type { MeetingType } from '../meeting-types.ts';
import { TypeActions } from './type-actions.tsx';
import { statusOf } from './type-filters.ts';
import type { TypeManagement } from './use-type-management.ts';

interface Props {
  teamId: string;
  /** The team's members, for the names of the types' makers; absent where all types are the reader's own. */
  members?: TeamMember[];
  management: TypeManagement;
}

/** The types of one section. While they are managed, they can be dragged and ticked. */
export function MeetingTypesTable({ teamId, members, management }: Props) {
  const { types, isManaged, selectedIds, toggle, move } = management;
  const order = useDragOrder(move);
  const isRoomy = useResponsive('up', 'sm');
  const isWide = useResponsive('up', 'lg');
  const names = new Map(members?.map(({ accountId, name }) => [accountId, name]));

  const columns: (Column<MeetingType> | false)[] = [
    isManaged && {
      label: 'Manage',
      isLabelHidden: true,
      width: '88px',
      cell: ({ $id, name }) => (
        <Box sx={{ display: 'flex', alignItems: 'center' }}>
          <IconButton
            size="small"
            aria-label={`Move ${name}`}
            data-testid="drag-handle"
            {...HANDLE_PROPS}
            sx={{ cursor: 'inherit' }}
          >
            <AppIcon icon="mdi:drag" />
          </IconButton>
          <Checkbox
            size="small"
            checked={selectedIds.includes($id)}
            onChange={() => toggle($id)}
            slotProps={{ input: { 'aria-label': `Select ${name}` } }}
          />
        </Box>
      ),
    },
    {
      label: 'Name and Description',
      width: 'minmax(0, 40fr)',
      cell: (type) => (
        <LeadCell
          picture={(isWide || !isManaged) && <ScopeBadge type={type} />}
          name={type.name}
          text={isRoomy ? partsOf(type) : capitalizeFirstLetter(statusOf(type))}
        />
      ),
    },
    members !== undefined && {
      label: 'Made by',
      width: 'minmax(92px, 20fr)',
      from: 'sm',
      cell: ({ createdBy }) => names.get(createdBy ?? ''),
    },
    // Narrower windows show the status below the name.
    {
      label: 'Type',
      width: isWide ? 'minmax(118px, 13fr)' : 'minmax(102px, 13fr)',
      from: 'sm',
      cell: (type) => <Status type={type} />,
    },
    {
      label: 'Last Updated on',
      width: isWide ? 'minmax(156px, 16fr)' : 'minmax(112px, 16fr)',
      from: 'md',
      cell: ({ $updatedAt }) => getShortDate($updatedAt),
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: isWide ? '88px' : '76px',
      align: 'right',
      cell: (type) => (
        <Box sx={{ display: 'flex', alignItems: 'center', justifyContent: 'flex-end', mr: -1 }}>
          {type.default && (
            <AppIcon icon="mdi:star" aria-label="Team's default" sx={{ color: 'error.main' }} />
          )}
          <TypeActions teamId={teamId} type={type} />
        </Box>
      ),
    },
  ];
  if (types.length === 0) {
    return (
      <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary' }}>
        No results matching your search query. Please try a different search.
      </Typography>
    );
  }
  return (
    <DataTable
      label="Meeting types"
      columns={columns.filter((column) => column !== false)}
      rows={types}
      getKey={({ $id }) => $id}
      order={isManaged ? order : undefined}
    />
  );
}

function ScopeBadge({ type: { scope } }: { type: MeetingType }) {
  const isPersonal = scope === 'account';
  return (
    <Box
      sx={{
        display: 'grid',
        placeItems: 'center',
        width: 40,
        height: 40,
        borderRadius: '50%',
        color: 'common.white',
        bgcolor: isPersonal ? 'orangeBase.60' : 'greyBase.60',
      }}
    >
      <AppIcon icon={isPersonal ? 'mdi:account' : 'mdi:account-group'} />
    </Box>
  );
}

const partsOf = ({ noteTemplate, script, documentTemplates }: MeetingType) =>
  [noteTemplate && 'Note Template', script && 'Script', documentTemplates.length > 0 && 'Doc-Gen']
    .filter(Boolean)
    .join(', ');

function Status({ type }: { type: MeetingType }) {
  const status = capitalizeFirstLetter(statusOf(type));
  return status === 'Published' ? status : <Chip size="small" variant="outlined" label={status} />;
}
