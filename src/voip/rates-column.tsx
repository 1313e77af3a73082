import { Button, IconButton } from '@mui/material';
import { settings } from '../core/settings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import type { Column } from '../ui/tables/data-table.tsx';

const CALLING_RATES = `${settings.siteUrl}/platform/voip-calling-rates`;

/** Table column with a link to the price list for calls; only an icon where there is little room. */
export const ratesColumn = <Row,>(isWide: boolean, getName: (row: Row) => string): Column<Row> => ({
  label: 'Details',
  isLabelHidden: true,
  width: isWide ? '8.5rem' : '56px',
  align: 'center',
  cell: (row) => <RatesLink isWide={isWide} about={getName(row)} />,
});

function RatesLink({ isWide, about }: { isWide: boolean; about: string }) {
  const link = {
    href: CALLING_RATES,
    target: '_blank',
    rel: 'noreferrer',
    'aria-label': `Details of ${about}`,
  };
  const icon = <AppIcon icon="mdi:open-in-new" />;
  if (!isWide) return <IconButton {...link}>{icon}</IconButton>;
  return (
    <Button size="small" variant="outlined" color="grey" {...link} startIcon={icon}>
      Details
    </Button>
  );
}
