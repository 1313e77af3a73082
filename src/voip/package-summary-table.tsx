import Chip from '@mui/material/Chip';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import { type Column, DataTable } from '../ui/data-table.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { type CallingPackage, isActive, isTeamWide, seatsLeft } from './calling-packages.ts';
import { ratesColumn } from './rates-column.tsx';

interface Props {
  /** Absent while they are being read. */
  packages: CallingPackage[] | undefined;
  memberCount: number;
}

/** How many seats each package has, and how many are free. */
export function PackageSummaryTable({ packages, memberCount }: Props) {
  const isWide = useResponsive('up', 'lg');
  if (packages?.length === 0) {
    return <Typography sx={{ p: 4, textAlign: 'center' }}>No calling packages found.</Typography>;
  }
  const columns: Column<CallingPackage>[] = [
    {
      label: 'Package Name',
      width: 'minmax(0, 1fr)',
      cell: ({ subscriptionName }) => (
        <Tooltip title={subscriptionName} enterDelay={600}>
          <Typography noWrap variant="body2" sx={{ fontWeight: 600, color: 'text.primary' }}>
            {subscriptionName}
          </Typography>
        </Tooltip>
      ),
    },
    {
      label: 'Total',
      width: '90px',
      from: 'md',
      cell: (one) => (isTeamWide(one) ? memberCount : one.totalLicenseCount),
    },
    {
      label: 'Assigned',
      width: '110px',
      from: 'md',
      cell: (one) => (isTeamWide(one) ? memberCount : one.assignedLicenseCount),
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
