import { Box, Stack } from '@mui/material';
import { Logo } from '../core/logo.tsx';
import type { Account } from '../core/records.ts';
import { ROOM_ANCHOR } from '../ui/alerts.tsx';
import { LOWEST_WINDOWS } from '../ui/low-window.ts';
import { AccountMenu } from './account-menu.tsx';
import { AppUpdateBanner } from './app-update-banner.tsx';

export function PrimaryNavbar({ account, onLogout }: { account: Account; onLogout: () => Promise<void> }) {
  return (
    <Stack
      direction="row"
      sx={{ height: 72, alignItems: 'center', justifyContent: 'space-between', gap: { xs: 1, sm: 2 } }}
    >
      <Stack direction="row" spacing={{ xs: 1, md: 4 }} sx={{ alignItems: 'center', flexShrink: 0 }}>
        <Logo compactOnPhones />
        <AppUpdateBanner />
      </Stack>
      <Box
        sx={{
          display: { xs: 'none', md: 'block' },
          flex: 1,
          alignSelf: 'stretch',
          anchorName: ROOM_ANCHOR,
          // It scrolls away with the navigation.
          [LOWEST_WINDOWS]: { anchorName: 'none' },
        }}
      />
      <AccountMenu account={account} onLogout={onLogout} />
    </Stack>
  );
}
