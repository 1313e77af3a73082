import { Avatar, Box, ButtonBase, Chip, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import type { Account } from '../../core/records.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { ContentPanel } from '../../ui/content-panel.tsx';
import { useProfilePicture } from '../profile-picture.ts';
import { ProfilePictureDialog } from './profile-picture-dialog.tsx';

export function ProfileHeader({ account }: { account: Account }) {
  const { $id, name, email, emailVerification, registration } = account;
  const { data: picture = '' } = useProfilePicture($id);
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  return (
    <>
      <Stack
        direction="row"
        sx={{ flexWrap: 'wrap', alignItems: 'flex-end', columnGap: 4, rowGap: 2, mb: 2 }}
      >
        <ProfilePicture url={picture} onClick={() => setIsDialogOpen(true)} />
        <Box sx={{ flex: '1 1 240px', minWidth: 0 }}>
          <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', columnGap: 1.5 }}>
            <Typography variant="h1" sx={{ overflowWrap: 'anywhere' }}>
              {name || email}
            </Typography>
            {emailVerification ? (
              <AppIcon
                icon="mdi:verified"
                fontSize="large"
                aria-label="Email Verified"
                sx={{ color: 'primary.main' }}
              />
            ) : (
              <Chip size="small" color="error" label="Email Not Verified" />
            )}
          </Stack>
          <Typography sx={{ color: 'text.secondary' }}>
            Since {new Date(registration).getFullYear()}
          </Typography>
        </Box>
      </Stack>
      <ContentPanel color="grey" sx={{ display: 'flex', alignItems: 'center', gap: 1.5 }}>
        <AppIcon icon="mdi:information-outline" fontSize="large" />
        <Typography>Changes made to your profile will apply to all teams you are a part of.</Typography>
      </ContentPanel>
      {isDialogOpen && (
        <ProfilePictureDialog accountId={$id} current={picture} onClose={() => setIsDialogOpen(false)} />
      )}
    </>
  );
}

const ProfilePicture = ({ url, onClick }: { url: string; onClick: () => void }) => (
  <ButtonBase aria-label="Change picture" onClick={onClick} sx={{ borderRadius: '50%' }}>
    <Avatar
      src={url || undefined}
      alt="profile-picture"
      sx={{ width: 128, height: 128, border: 4, borderColor: 'common.white', boxShadow: 4 }}
    />
    <Box
      component="span"
      sx={{
        position: 'absolute',
        right: 4,
        bottom: 4,
        display: 'grid',
        placeItems: 'center',
        width: 32,
        height: 32,
        borderRadius: '50%',
        bgcolor: 'common.white',
        boxShadow: 2,
      }}
    >
      <AppIcon icon="mdi:pencil-outline" />
    </Box>
  </ButtonBase>
);
