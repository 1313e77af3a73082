import { styled } from '@mui/material/styles';
import Typography from '@mui/material/Typography';
import useMediaQuery from '@mui/material/useMediaQuery';
import { memo } from 'react';
import type { TeamMember } from '../../members/team-members.ts';
import { useDragOrder } from '../../ui/drag-order.ts';
import { useResponsive } from '../../ui/use-responsive.ts';
import type { MeetingType } from '../meeting-types.ts';
import { getRowStyles, MeetingTypeRow } from './meeting-type-row.tsx';

const Table = styled('table')(({ theme }) => ({
  display: 'block',
  fontSize: theme.typography.body2.fontSize,
  lineHeight: theme.typography.body2.lineHeight,
  '& thead, & tbody': { display: 'block' },
  '& tr': { display: 'grid', gridTemplateColumns: 'var(--columns)', alignItems: 'center' },
  '& th, & td': { minWidth: 0, padding: theme.spacing(1) },
  '& th': {
    textAlign: 'left',
    color: theme.palette.text.secondary,
    fontWeight: 700,
    lineHeight: theme.spacing(3),
    whiteSpace: 'nowrap',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
  },
  '& thead tr': { borderBottom: `1px solid ${theme.palette.divider}` },
  '& .type': getRowStyles(theme),
}));

interface Props {
  teamId: string;
  types: MeetingType[];
  /** Absent where everything is the reader's own. */
  members?: TeamMember[];
  isManaged: boolean;
  selectedIds: string[];
  onTick: (id: string) => void;
  onMove: (from: number, to: number) => void;
}

/** The types of one section; they can be dragged and ticked while they are managed. */
export const MeetingTypesTable = memo(function MeetingTypesTable({
  teamId,
  types,
  members,
  isManaged,
  selectedIds,
  onTick,
  onMove,
}: Props) {
  const { listProps, entryProps } = useDragOrder(onMove);
  const hasCreator = useResponsive('up', 'sm') && members !== undefined;
  const hasDate = useResponsive('up', 'md');
  const isPhone = useMediaQuery('(max-width: 599.95px)', { noSsr: true });
  if (types.length === 0) {
    return (
      <Typography align="center" color="textSecondary" sx={{ py: 6, px: 2 }}>
        No results matching your search query. Please try a different search.
      </Typography>
    );
  }

  const names = new Map(members?.map(({ accountId, name }) => [accountId, name]));
  const columns = [
    isManaged && '72px',
    'minmax(0, 1fr)',
    hasCreator && '20%',
    isPhone ? '84px' : '110px',
    hasDate && '140px',
    isPhone ? '64px' : '88px',
  ].filter(Boolean);
  return (
    <Table aria-label="Meeting types" style={{ '--columns': columns.join(' ') } as React.CSSProperties}>
      <thead>
        <tr>
          {isManaged && <th aria-label="Manage" />}
          <th scope="col">Name and Description</th>
          {hasCreator && <th scope="col">Made by</th>}
          <th scope="col">Type</th>
          {hasDate && <th scope="col">Last Updated on</th>}
          <th aria-label="Actions" />
        </tr>
      </thead>
      <tbody {...(isManaged && listProps)}>
        {types.map((type, place) => (
          <MeetingTypeRow
            key={type.$id}
            teamId={teamId}
            type={type}
            creator={names.get(type.createdBy ?? '')}
            hasCreator={hasCreator}
            hasDate={hasDate}
            isManaged={isManaged}
            isSelected={selectedIds.includes(type.$id)}
            onTick={onTick}
            {...(isManaged && entryProps(place))}
          />
        ))}
      </tbody>
    </Table>
  );
});
