import { Box, Card, Chip, Skeleton, Stack, Tooltip, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatValueToLocaleString } from '../ui/numbers.ts';
import type { ChipColor } from './figures.ts';

interface Props {
  primary: { label: string; value: number | string };
  secondary: { label?: string; value: string; tooltip?: string };
  chipColor?: ChipColor;
}

/** Card with one figure, and a second one that puts it into proportion. */
export function StatCard({ primary, secondary, chipColor = 'success' }: Props) {
  const { label, value, tooltip } = secondary;
  const chip = (
    <Chip
      size="small"
      label={value}
      icon={tooltip ? <AppIcon icon="mdi:info-outline" fontSize="xsmall" aria-label={tooltip} /> : undefined}
      tabIndex={tooltip ? 0 : undefined}
      sx={{ bgcolor: `${chipColor}.light`, color: `${chipColor}.dark`, fontWeight: 600 }}
    />
  );
  return (
    <CardFrame label={primary.label} figure={formatValueToLocaleString(primary.value)}>
      {tooltip ? <Tooltip title={tooltip}>{chip}</Tooltip> : chip}
      {label && (
        <Typography variant="body2" color="textSecondary">
          {label}
        </Typography>
      )}
    </CardFrame>
  );
}

export const StatCardSkeleton = () => (
  <CardFrame label={<Skeleton width={140} />} figure={<Skeleton width={80} />}>
    <Skeleton width={56} height={24} />
    <Skeleton width={100} />
  </CardFrame>
);

function CardFrame(props: { label: ReactNode; figure: ReactNode; children: ReactNode }) {
  return (
    <Card sx={{ p: 2 }}>
      <Typography variant="body2" color="textSecondary">
        {props.label}
      </Typography>
      <Typography variant="h2" component="p" sx={{ my: 1 }}>
        {props.figure}
      </Typography>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        {props.children}
      </Stack>
    </Card>
  );
}

/** Three cards beside each other, or one below the other where there is no room. */
export const StatCards = ({ children }: { children: ReactNode }) => (
  <Box sx={{ display: 'grid', gap: 2, gridTemplateColumns: { md: 'repeat(3, minmax(0, 1fr))' } }}>
    {children}
  </Box>
);
