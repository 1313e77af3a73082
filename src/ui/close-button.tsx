import { IconButton, type IconButtonProps } from '@mui/material';
import { AppIcon } from './app-icon.tsx';

/** Button with a cross, to close a dialog or message. */
export function CloseButton(props: IconButtonProps) {
  return (
    <IconButton aria-label="close" {...props}>
      <AppIcon icon="mdi:close" />
    </IconButton>
  );
}
