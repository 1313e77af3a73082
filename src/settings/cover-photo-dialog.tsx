import { Box, Typography } from '@mui/material';
import { useRef, useState } from 'react';
import { useTeamBanner } from '../core/membership.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { type PictureArea, PictureCropper, PictureInput } from '../ui/picture-cropper.tsx';
import { useSetCoverPhoto } from './cover-photo.ts';

interface Props {
  teamId: string;
  scope: 'account' | 'team';
  onClose: () => void;
}

/**
 * Dialog that shows a meeting bot's picture, the member's or the team's, and replaces it with a cropped one.
 */
export function CoverPhotoDialog({ teamId, scope, onClose }: Props) {
  const input = useRef<HTMLInputElement>(null);
  const { data: current } = useTeamBanner(teamId, scope === 'team' ? scope : undefined);
  const [picture, setPicture] = useState<HTMLImageElement>();
  const [area, setArea] = useState<PictureArea>();
  const { mutate } = useSetCoverPhoto();

  if (picture) {
    return (
      <DialogFrame
        title="Edit Cover Photo"
        dividers
        onClose={onClose}
        submitLabel="Update"
        canSubmit={area !== undefined}
        onSubmit={() => area && mutate({ teamId, scope, picture, area }, { onSuccess: onClose })}
      >
        <Typography sx={{ mb: 2 }}>
          Your cover photo will be used as your bot's profile picture in meetings.
        </Typography>
        <PictureCropper picture={picture} aspect={16 / 9} onCrop={setArea} />
      </DialogFrame>
    );
  }
  return (
    <DialogFrame
      title="Update Cover Photo"
      dividers
      onClose={onClose}
      submitLabel="Select Cover"
      onSubmit={() => input.current?.click()}
    >
      <Typography>
        We recommend uploading a personalized image with your company logo and tagline.
        <br />
        Only PNG format images with a maximum file size of 2MB are allowed.
      </Typography>
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          aspectRatio: 16 / 9,
          mt: 2,
          borderRadius: 1,
          overflow: 'hidden',
          bgcolor: 'grey.lightest',
          '& img': { width: '100%', height: '100%', objectFit: 'cover' },
        }}
      >
        {current ? (
          // biome-ignore lint/a11y/noRedundantAlt: so the picture is called
          <img src={current} alt="Cover Photo" />
        ) : (
          <AppIcon icon="mdi:image-outline" fontSize="large" />
        )}
      </Box>
      <PictureInput ref={input} onChoose={setPicture} />
    </DialogFrame>
  );
}
