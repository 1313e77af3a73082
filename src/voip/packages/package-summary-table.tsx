import { Chip, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type Column, DataTable } from '../../ui/tables/data-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import { ratesColumn } from '../rates-column.tsx';
import { TwoLines, useRoomBesideNames } from '../two-lines.tsx';
import { type CallingPackage, isActive, isTeamWide, seatsLeft } from './calling-packages.ts';

interface Props {
  /** Undefined while the packages are being read. */
  packages: CallingPackage[] | undefined;
  memberCount: number;
}

/** Table of the packages with their seats, used and free. */
export function PackageSummaryTable({ packages, memberCount }: Props) {
  const isWide = useResponsive('up', 'lg');
  // In "em", since large text needs a wider window.
  const hasColumns = useMediaQuery('(min-width: 56.25em)', { noSsr: true });
  const hasRoom = useRoomBesideNames();
  if (packages?.length === 0) {
    return <Typography sx={{ p: 4, textAlign: 'center' }}>No calling packages found.</Typography>;
  }
  const totalOf = (one: CallingPackage) => (isTeamWide(one) ? memberCount : one.totalLicenseCount);
  const assignedOf = (one: CallingPackage) => (isTeamWide(one) ? memberCount : one.assignedLicenseCount);
  const statusOf = (one: CallingPackage) => (isActive(one) ? 'Active' : 'Inactive');
  const seatColumns: Column<CallingPackage>[] = [
    { label: 'Total', width: '5.625rem', cell: totalOf },
    { label: 'Assigned', width: '6.875rem', cell: assignedOf },
    {
      label: 'Available',
      width: '6.875rem',
      cell: (one) => (isTeamWide(one) ? '∞' : seatsLeft(one)),
    },
  ];
  const statusColumn: Column<CallingPackage> = {
    label: 'Status',
    width: '7rem',
    align: 'right',
    cell: (one) => (
      <Chip
        size="small"
        variant="outlined"
        color={isActive(one) ? 'success' : 'warning'}
        label={statusOf(one)}
      />
    ),
  };
  const columns: Column<CallingPackage>[] = [
    {
      label: 'Package Name',
      width: 'minmax(0, 1fr)',
      cell: (one) => (
        <TwoLines
          text={one.subscriptionName}
          below={[!hasRoom && statusOf(one), !hasColumns && `${assignedOf(one)} of ${totalOf(one)} assigned`]}
        />
      ),
    },
    ...(hasColumns ? seatColumns : []),
    ...(hasRoom ? [statusColumn] : []),
    ratesColumn(isWide, ({ subscriptionName }) => subscriptionName),
  ];
  return (
    <DataTable
      label="Packages Summary"
      columns={columns}
      rows={packages}
      getKey={({ subscriptionId }) => subscriptionId}
      placeholders={6}
    />
  );
}
