import { Avatar, Box, Button, Typography } from '@mui/material';
import { useRef, useState } from 'react';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { type PictureArea, PictureCropper, PictureInput } from '../../ui/picture-cropper.tsx';
import { useDeleteProfilePicture, useUploadProfilePicture } from './new-picture.ts';

interface Props {
  accountId: string;
  /** Address of the picture; empty if there is none. */
  current: string;
  onClose: () => void;
}

/** Dialog that replaces the member's picture with a cropped one or removes it. */
export function ProfilePictureDialog({ accountId, current, onClose }: Props) {
  const input = useRef<HTMLInputElement>(null);
  const [picture, setPicture] = useState<HTMLImageElement>();
  const [area, setArea] = useState<PictureArea>();
  const upload = useUploadProfilePicture();
  const remove = useDeleteProfilePicture();

  if (picture) {
    return (
      <DialogFrame
        title="Edit Image"
        onClose={onClose}
        submitLabel="Update"
        canSubmit={area !== undefined}
        onSubmit={() => area && upload.mutate({ accountId, picture, area }, { onSuccess: onClose })}
      >
        <Typography sx={{ mb: 2 }}>Your display picture will be visible to everyone on Noterra.</Typography>
        <PictureCropper picture={picture} isRound onCrop={setArea} />
      </DialogFrame>
    );
  }
  return (
    <DialogFrame
      title="Update Avatar"
      onClose={onClose}
      submitLabel="Update"
      canSubmit={false}
      isPending={remove.isPending}
    >
      <Typography sx={{ color: 'text.secondary' }}>
        We recommend uploading a clear, well-lit and professional picture that makes you feel confident and
        approachable.
        <br />
        Only PNG format images with a maximum file size of 2MB are allowed.
      </Typography>
      <Avatar src={current || undefined} alt="" sx={{ width: 160, height: 160, mx: 'auto', my: 3 }} />
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: '1fr 1fr' }, gap: 2 }}>
        <LoadingButton
          variant="outlined"
          color="grey"
          disabled={!current}
          loading={remove.isPending}
          onClick={() => remove.mutate({ accountId }, { onSuccess: onClose })}
        >
          Remove Avatar
        </LoadingButton>
        <Button variant="outlined" color="grey" onClick={() => input.current?.click()}>
          Upload New Avatar
        </Button>
      </Box>
      <PictureInput ref={input} onChoose={setPicture} />
    </DialogFrame>
  );
}
