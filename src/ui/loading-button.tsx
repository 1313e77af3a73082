import { type ButtonProps, CircularProgress } from '@mui/material';
import { SteadyButton } from './steady-button.tsx';

/** Button with a spinner as its start icon while loading. It isn't disabled by that; the caller decides. */
export function LoadingButton({
  loading,
  startIcon,
  ...props
}: Omit<ButtonProps, 'loading'> & { loading?: boolean }) {
  return (
    <SteadyButton
      aria-busy={loading || undefined}
      {...props}
      startIcon={loading ? <CircularProgress size={16} color="inherit" aria-label="Loading" /> : startIcon}
    />
  );
}
