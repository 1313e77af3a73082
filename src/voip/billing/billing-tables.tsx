import { Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { type Column, DataTable } from '../../ui/tables/data-table.tsx';
import { useResponsive } from '../../ui/use-responsive.ts';
import type { BilledPackage, VoipNumberLicense } from '../billing.ts';
import { ratesColumn } from '../rates-column.tsx';
import { TwoLines, useRoomBesideNames } from '../two-lines.tsx';
import { costOf, costText, getGroupedVoipNumbers } from './billing-rows.ts';

interface SectionProps {
  title: string;
  children: ReactNode;
}

const Section = ({ title, children }: SectionProps) => (
  <section>
    <Typography variant="h4" component="h3" sx={{ mb: 1 }}>
      {title}
    </Typography>
    {children}
  </section>
);

const COST = { label: 'Recurring Cost', width: '152px', align: 'right' } as const;

export function PackagesSection({ packages }: { packages: BilledPackage[] }) {
  const isWide = useResponsive('up', 'sm');
  const hasButton = useResponsive('up', 'md');
  const hasRoom = useRoomBesideNames();
  const cost = (one: BilledPackage) => costText(costOf(one), one);
  const columns: Column<BilledPackage>[] = [
    {
      label: 'Packages Details',
      width: 'minmax(0, 1fr)',
      cell: (one) => (
        <TwoLines
          text={one.productName}
          below={[
            !hasRoom && cost(one),
            !isWide && `${one.licenseCount} ${one.licenseCount === 1 ? 'package' : 'packages'}`,
          ]}
        />
      ),
    },
    {
      label: 'Number of Packages',
      width: '184px',
      from: 'sm',
      align: 'right',
      cell: ({ licenseCount }) => licenseCount,
    },
    ...(hasRoom ? [{ ...COST, cell: cost }] : []),
    ratesColumn(hasButton, ({ productName }) => productName),
  ];
  return (
    <Section title="Packages">
      <DataTable label="Packages" columns={columns} rows={packages} getKey={({ packageId }) => packageId} />
    </Section>
  );
}

type NumberRow = ReturnType<typeof getGroupedVoipNumbers>[number];

export function PhoneNumbersSection({ licenses }: { licenses: VoipNumberLicense[] }) {
  const isWide = useResponsive('up', 'sm');
  const hasRoom = useRoomBesideNames();
  const cost = (row: NumberRow) => costText(row.cost, row, ' /');
  const columns: Column<NumberRow>[] = [
    {
      label: 'Regions',
      width: 'minmax(0, 1fr)',
      cell: (row) => (
        <TwoLines text={row.region} below={[!hasRoom && cost(row), !isWide && row.description]} />
      ),
    },
    { label: 'Number Types', width: 'minmax(0, 1fr)', from: 'sm', cell: ({ description }) => description },
    ...(hasRoom ? [{ ...COST, cell: cost }] : []),
  ];

  return (
    <Section title="Phone Numbers">
      <DataTable
        label="Phone Numbers"
        columns={columns}
        rows={getGroupedVoipNumbers(licenses)}
        getKey={({ key }) => key}
      />
    </Section>
  );
}
