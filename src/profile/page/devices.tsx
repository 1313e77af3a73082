import { Box, Button, Stack, Typography } from '@mui/material';
import { formatDistanceToNow } from 'date-fns/formatDistanceToNow';
import { useState } from 'react';
import { AppIcon, type IconName } from '../../ui/app-icon.tsx';
import { RowMenu } from '../../ui/menus/row-menu.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { type AccountSession, useAccountSessions, useDeleteAccountSession } from '../account-sessions.ts';

const SHOWN_AT_FIRST = 3;

const DEVICE_ICONS: Record<string, IconName> = {
  smartphone: 'mdi:cellphone-iphone',
  tablet: 'mdi:tablet-mac',
};

/** The devices that are signed in to the account, each with a button to sign it out. */
export function Devices({ accountId }: { accountId: string }) {
  const { data: sessions = [], isLoadingError, refetch } = useAccountSessions(accountId);
  const [showsAll, setShowsAll] = useState(false);
  return (
    <Box sx={{ px: { sm: 1 } }}>
      <Typography component="h3" sx={{ fontWeight: 600 }}>
        Devices you are signed in with:
      </Typography>
      <Typography variant="body2" sx={{ color: 'text.secondary' }}>
        You are currently logged into the following devices. Remove unwanted or suspicious devices.
      </Typography>
      {isLoadingError && <NotLoaded message="Your devices couldn't be loaded." onRetry={refetch} />}
      <Stack component="ul" sx={{ m: 0, mt: 1, p: 0, listStyle: 'none' }}>
        {sessions.slice(0, showsAll ? undefined : SHOWN_AT_FIRST).map((session) => (
          <Device key={session.$id} accountId={accountId} session={session} />
        ))}
      </Stack>
      {sessions.length > 0 && (
        <Button
          size="small"
          endIcon={<AppIcon icon={showsAll ? 'mdi:chevron-up' : 'mdi:chevron-down'} />}
          onClick={() => setShowsAll(!showsAll)}
        >
          See {showsAll ? 'Less' : 'More'} Devices
        </Button>
      )}
    </Box>
  );
}

/** Joins the known parts of a text, without gaps for missing ones. */
const join = (parts: (string | undefined)[], separator = ' ') => parts.filter(Boolean).join(separator);

function Device({ accountId, session }: { accountId: string; session: AccountSession }) {
  const { mutate, isPending } = useDeleteAccountSession();
  const { deviceType, deviceBrand, deviceModel, countryName, clientName, current, $id, $createdAt } = session;
  const title = join([deviceBrand, deviceModel]) || 'Unknown device';
  const origin = join([countryName, join([clientName, deviceType])], ', ');
  return (
    <Stack component="li" direction="row" sx={{ alignItems: 'center', gap: 1.5, py: 1 }}>
      <AppIcon icon={DEVICE_ICONS[deviceType ?? ''] ?? 'mdi:laptop'} fontSize="xlarge" />
      <Box sx={{ flex: 1, minWidth: 0 }}>
        <Typography sx={{ fontWeight: 600 }}>{title}</Typography>
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          {origin && `${origin} • `}
          {current ? (
            <Box component="span" sx={{ fontWeight: 600, color: 'success.dark' }}>
              Active Now
            </Box>
          ) : (
            formatDistanceToNow($createdAt, { addSuffix: true })
          )}
        </Typography>
      </Box>
      <RowMenu
        label={title}
        isPending={isPending}
        actions={[
          {
            label: 'Delete',
            icon: 'mdi:delete-outline',
            onClick: () => void mutate({ accountId, sessionId: $id }),
            danger: true,
          },
        ]}
      />
    </Stack>
  );
}
