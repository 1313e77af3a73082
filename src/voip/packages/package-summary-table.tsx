import { Chip, Typography } from '@mui/material';
import { type Column, DataTable } from '../../ui/tables/data-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import { ratesColumn } from '../rates-column.tsx';
import { TwoLines } from '../two-lines.tsx';
import { type CallingPackage, isActive, isTeamWide, seatsLeft } from './calling-packages.ts';

interface Props {
  /** Undefined while the packages are being read. */
  packages: CallingPackage[] | undefined;
  memberCount: number;
}

/** Table of the packages with their seats, used and free. */
export function PackageSummaryTable({ packages, memberCount }: Props) {
  const isWide = useResponsive('up', 'lg');
  const hasColumns = useResponsive('up', 'md');
  if (packages?.length === 0) {
    return <Typography sx={{ p: 4, textAlign: 'center' }}>No calling packages found.</Typography>;
  }
  const totalOf = (one: CallingPackage) => (isTeamWide(one) ? memberCount : one.totalLicenseCount);
  const assignedOf = (one: CallingPackage) => (isTeamWide(one) ? memberCount : one.assignedLicenseCount);
  const columns: Column<CallingPackage>[] = [
    {
      label: 'Package Name',
      width: 'minmax(0, 1fr)',
      cell: (one) => (
        <TwoLines
          text={one.subscriptionName}
          below={!hasColumns && `${assignedOf(one)} of ${totalOf(one)} assigned`}
        />
      ),
    },
    {
      label: 'Total',
      width: '90px',
      from: 'md',
      cell: totalOf,
    },
    {
      label: 'Assigned',
      width: '110px',
      from: 'md',
      cell: assignedOf,
    },
    {
      label: 'Available',
      width: '110px',
      from: 'md',
      cell: (one) => (isTeamWide(one) ? '∞' : seatsLeft(one)),
    },
    {
      label: 'Status',
      width: '112px',
      align: 'right',
      cell: (one) => (
        <Chip
          size="small"
          variant="outlined"
          color={isActive(one) ? 'success' : 'warning'}
          label={isActive(one) ? 'Active' : 'Inactive'}
        />
      ),
    },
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
