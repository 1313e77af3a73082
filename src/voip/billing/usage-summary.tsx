import { Box, Button, Paper, Stack, Typography } from '@mui/material';
import { formatDistanceToNowStrict } from 'date-fns/formatDistanceToNowStrict';
import { useEffect, useState } from 'react';
import { openSupportMail } from '../../core/support-mail.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { formatCurrency } from '../../ui/numbers.ts';
import type { readUsage } from './billing-rows.ts';

/** Part of the credit, in percent, from which the team is warned. */
export const NEAR_LIMIT = 90;
const WELL_USED = 70;

interface Props {
  usage: ReturnType<typeof readUsage>;
  /** Time of the last reading, in milliseconds since 1970. */
  updatedAt: number;
  isUpdating: boolean;
  onRefresh: () => void;
}

/** Cost of this month's calls, compared with the team's credit. */
export function UsageSummary({ usage, updatedAt, isUpdating, onRefresh }: Props) {
  const { used, credit, percent, overage } = usage;
  return (
    <Paper variant="outlined" sx={{ p: 3 }}>
      <Typography variant="h4" component="h3">
        Usage Summary
      </Typography>
      <Typography sx={{ mt: 1 }}>
        {formatCurrency(used)} of {formatCurrency(credit)} used this month.
      </Typography>
      <UsageBar percent={percent} />
      <Stack
        direction="row"
        sx={{ flexWrap: 'wrap', alignItems: 'center', justifyContent: 'flex-end', gap: 1, mt: 2 }}
      >
        {overage > 0 && (
          <Typography variant="body2" sx={{ mr: 'auto', color: 'error.dark' }}>
            Exceeded your included credit by {formatCurrency(overage)}.
          </Typography>
        )}
        <Typography variant="body2" color="textSecondary">
          Last updated: {isUpdating ? 'Updating…' : <TimeSince time={updatedAt} />}
        </Typography>
        <Button
          size="small"
          color="grey"
          startIcon={<AppIcon icon="material-symbols:refresh" />}
          onClick={onRefresh}
        >
          Refresh
        </Button>
      </Stack>
    </Paper>
  );
}

function UsageBar({ percent }: { percent: number }) {
  const color = percent >= NEAR_LIMIT ? 'error.main' : percent >= WELL_USED ? 'warning.main' : 'success.main';
  return (
    <>
      <Box sx={{ height: 8, mt: 1.5, borderRadius: 1, overflow: 'hidden', bgcolor: 'elevation.5' }}>
        <Box style={{ width: `${percent}%` }} sx={{ height: '100%', borderRadius: 1, bgcolor: color }} />
      </Box>
      <Typography variant="body2" sx={{ mt: 0.5, textAlign: 'right', fontWeight: 600 }}>
        {Math.round(100 - percent)}% Remaining
      </Typography>
    </>
  );
}

export function UsageBanner({ isUsedUp }: { isUsedUp: boolean }) {
  const contact = () => openSupportMail('Billing');
  return (
    <Stack
      direction={{ xs: 'column', md: 'row' }}
      sx={{
        alignItems: { md: 'center' },
        gap: 1.5,
        p: 2,
        border: 1,
        borderColor: 'error.main',
        borderRadius: 1,
        bgcolor: 'error.light',
        color: 'error.dark',
      }}
    >
      <AppIcon icon="mdi:alert-circle" />
      <Typography variant="body2" sx={{ flex: 1 }}>
        Your team {isUsedUp ? 'has used all the' : 'is reaching the limit on'} monthly VoIP credits. You can
        continue calling but you will be charged for calls made outside of your calling package.
      </Typography>
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
        <Button
          size="small"
          color="error"
          variant="outlined"
          startIcon={<AppIcon icon="material-symbols:open-in-new" />}
          onClick={contact}
        >
          See Country Charges
        </Button>
        <Button size="small" color="error" variant="outlined" onClick={contact}>
          Contact Support
        </Button>
      </Stack>
    </Stack>
  );
}

const MINUTE_MS = 60_000;

/** "5 minutes ago", brought up to date every minute. */
function TimeSince({ time }: { time: number }) {
  const [, setMinutes] = useState(0);
  useEffect(() => {
    const timer = setInterval(() => setMinutes((minutes) => minutes + 1), MINUTE_MS);
    return () => clearInterval(timer);
  }, []);
  return formatDistanceToNowStrict(time, { addSuffix: true });
}
