import { IconButton, type IconButtonProps } from '@mui/material';
import { AppIcon } from './app-icon.tsx';

/** The cross that closes what it stands in. */
export function CloseButton(props: IconButtonProps) {
  return (
    <IconButton aria-label="close" {...props}>
      <AppIcon icon="mdi:close" />
    </IconButton>
  );
}
