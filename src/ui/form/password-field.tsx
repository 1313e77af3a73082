import { IconButton, InputAdornment } from '@mui/material';
import { type ComponentProps, useState } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { RHFTextField } from './rhf-text-field.tsx';

/** Password field with a button that shows the typed text. */
export function PasswordField(props: ComponentProps<typeof RHFTextField>) {
  const [isShown, setIsShown] = useState(false);
  const toggle = (
    <InputAdornment position="end">
      <IconButton
        edge="end"
        aria-label={isShown ? 'Hide password' : 'Show password'}
        onClick={() => setIsShown(!isShown)}
      >
        <AppIcon icon={isShown ? 'eva:eye-fill' : 'eva:eye-off-fill'} />
      </IconButton>
    </InputAdornment>
  );
  return (
    <RHFTextField
      autoComplete="new-password"
      {...props}
      type={isShown ? 'text' : 'password'}
      slotProps={{ input: { endAdornment: toggle } }}
    />
  );
}
