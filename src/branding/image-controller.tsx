import { Avatar, Button, Stack, Typography } from '@mui/material';
import { useRef, useState } from 'react';
import { useController } from 'react-hook-form';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { toDataAddress } from '../ui/data-address.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { toSmallerPicture } from './smaller-picture.ts';

interface Props {
  name: string;
  uploadLabel: string;
  dialogTitle: string;
}

/** Input for one picture of the header. */
export function ImageController({ name, uploadLabel, dialogTitle }: Props) {
  const { field } = useController({ name });
  const [isChoosing, setIsChoosing] = useState(false);
  return (
    <Stack sx={{ gap: 1 }}>
      <Stack direction="row" sx={{ gap: 2, alignItems: 'center' }}>
        <Picture address={field.value} size={64} />
        <Typography variant="body2" color="textSecondary">
          Upload a 512 x 512 pixel file in SVG, PNG, or JPEG format, up to 5MB.
        </Typography>
      </Stack>
      <Stack direction="row" sx={{ gap: 1, flexWrap: 'wrap' }}>
        <Button
          size="small"
          variant="outlined"
          startIcon={<AppIcon icon="material-symbols:upload" />}
          onClick={() => setIsChoosing(true)}
        >
          {uploadLabel}
        </Button>
        <SteadyButton size="small" color="grey" disabled={!field.value} onClick={() => field.onChange(null)}>
          Remove
        </SteadyButton>
      </Stack>
      {isChoosing && (
        <BrandingImageDialog
          title={dialogTitle}
          current={field.value}
          onUpdate={field.onChange}
          onClose={() => setIsChoosing(false)}
        />
      )}
    </Stack>
  );
}

const Picture = ({ address, size }: { address: string | null; size: number }) => (
  <Avatar
    src={address ?? undefined}
    alt=""
    sx={{ width: size, height: size, bgcolor: 'grey.lightest', color: 'text.secondary' }}
    slotProps={{ img: { style: { objectFit: 'contain', padding: size / 8 } } }}
  >
    <AppIcon icon="material-symbols:image-outline" width={size / 2} height={size / 2} />
  </Avatar>
);

/** Length of a picture of 5 MB as a data address. Larger ones are kept in a smaller size, since each page loads them. */
const LONGEST = 7_000_000;

interface DialogProps {
  title: string;
  current: string | null;
  onUpdate: (address: string) => void;
  onClose: () => void;
}

function BrandingImageDialog({ title, current, onUpdate, onClose }: DialogProps) {
  const { showAlert } = useAlertContext();
  const input = useRef<HTMLInputElement>(null);
  const [chosen, setChosen] = useState(current);
  const choose = async (file: File | undefined) => {
    if (!file) return;
    try {
      setChosen(await toSmallerPicture(await toDataAddress(file), 1600, LONGEST));
    } catch {
      showAlert("This file can't be read. Please choose another one.", 'error');
    }
  };
  return (
    <DialogFrame
      title={title}
      onClose={onClose}
      width={492}
      dividers
      submitLabel="Update"
      canSubmit={Boolean(chosen)}
      onSubmit={() => {
        if (chosen) onUpdate(chosen);
        onClose();
      }}
    >
      <Stack sx={{ gap: 2, alignItems: 'center' }}>
        <Typography>
          Only SVG, PNG, JPEG formats are accepted for image. The file size must be less than 5MB. We
          recommend 2:1 or 1:1 ratio.
        </Typography>
        <Picture address={chosen} size={160} />
        <Button fullWidth variant="outlined" onClick={() => input.current?.click()}>
          Select Image
        </Button>
        <input
          ref={input}
          hidden
          type="file"
          aria-label="Image"
          accept=".png, .jpg, .jpeg, .svg"
          onChange={({ target }) => {
            void choose(target.files?.[0]);
            // Emptied, so that the same file can be chosen again.
            target.value = '';
          }}
        />
      </Stack>
    </DialogFrame>
  );
}
