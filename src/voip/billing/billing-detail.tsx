import { Box, Skeleton, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { getShortDate } from '../../ui/dates.ts';
import { formatCurrency } from '../../ui/numbers.ts';
import { capitalizeFirstLetter } from '../../ui/text.ts';
import type { VoipBillingDetail } from '../billing.ts';
import { readUsage, termWord } from './billing-rows.ts';
import { PackagesSection, PhoneNumbersSection } from './billing-tables.tsx';
import { NEAR_LIMIT, UsageBanner, UsageSummary } from './usage-summary.tsx';

interface Props {
  detail: VoipBillingDetail;
  subscription: NonNullable<VoipBillingDetail['subscription']>;
  /** Time of the last reading, in milliseconds since 1970. */
  updatedAt: number;
  isUpdating: boolean;
  onRefresh: () => void;
}

/** The team's calling subscription: terms, usage, packages and numbers. */
export function BillingDetail({ detail, subscription, updatedAt, isUpdating, onRefresh }: Props) {
  const { voipNumbers, callingPackages, callingMinutesUsage } = detail;
  const usage = readUsage(callingMinutesUsage);
  const { percent, overage } = usage;
  const numberCount = voipNumbers.reduce((sum, { licenseCount }) => sum + licenseCount, 0);
  return (
    <Stack sx={{ gap: 3 }}>
      <Figures>
        <Figure label="Billing Term">
          {capitalizeFirstLetter(termWord(subscription.billingTermFrequency))}
        </Figure>
        <Figure label="Contract Renewal Date">{getShortDate(subscription.renewalDate)}</Figure>
        <Figure label="Phone Numbers">{numberCount}</Figure>
        <Figure label="Overage" isAlarming={overage > 0}>
          {formatCurrency(overage)}
        </Figure>
      </Figures>
      {percent >= NEAR_LIMIT && <UsageBanner isUsedUp={percent === 100} />}
      <UsageSummary usage={usage} updatedAt={updatedAt} isUpdating={isUpdating} onRefresh={onRefresh} />
      <PackagesSection packages={callingPackages} />
      <PhoneNumbersSection licenses={voipNumbers} />
    </Stack>
  );
}

const Figures = ({ children }: { children: ReactNode }) => (
  <Box sx={{ display: 'grid', gridTemplateColumns: { xs: '1fr 1fr', sm: 'repeat(4, 1fr)' }, gap: 2 }}>
    {children}
  </Box>
);

interface FigureProps {
  label: string;
  isAlarming?: boolean;
  children: ReactNode;
}

const Figure = ({ label, isAlarming = false, children }: FigureProps) => (
  <div>
    <Typography sx={{ fontWeight: 600 }}>{label}</Typography>
    <Typography sx={{ color: isAlarming ? 'error.dark' : 'text.secondary' }}>{children}</Typography>
  </div>
);

/** Placeholder of `BillingDetail` during the first reading. */
export const BillingSkeleton = () => (
  <Stack sx={{ gap: 3 }} aria-busy>
    <Figures>
      {Array.from({ length: 4 }, (_, index) => (
        <Skeleton key={index} width="70%" height={44} />
      ))}
    </Figures>
    <Skeleton variant="rounded" height={180} />
    <Skeleton variant="rounded" height={240} />
    <Skeleton variant="rounded" height={240} />
  </Stack>
);
