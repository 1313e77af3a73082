import { Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { usePreference } from '../preferences/member-preferences.ts';
import { CloseButton } from '../ui/close-button.tsx';

/** Reminder that the call isn't recorded, for members who have switched off automatic recording. */
export function RecordingBanner({ teamId }: { teamId?: string }) {
  const { account } = useAccountContext();
  const { data } = usePreference('recordFromStart', { teamId, accountId: account?.$id });
  const [isClosed, setIsClosed] = useState(false);
  if (data?.value !== false || isClosed) return null;
  return (
    <Stack direction="row" sx={{ alignItems: 'flex-start', gap: 1, px: 2, py: 1, bgcolor: 'info.light' }}>
      <Typography variant="body2" sx={{ flex: 1 }}>
        Automatic recording is currently OFF. If you want to record the call, you can update it in settings.
      </Typography>
      <CloseButton size="small" onClick={() => setIsClosed(true)} />
    </Stack>
  );
}
