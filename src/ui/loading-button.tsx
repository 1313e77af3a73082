import { Button, type ButtonProps, CircularProgress } from '@mui/material';

/** Shows a spinner in place of its start icon while loading; `disabled` stays the caller's choice. */
export function LoadingButton({
  loading,
  startIcon,
  ...props
}: Omit<ButtonProps, 'loading'> & { loading?: boolean }) {
  return (
    <Button
      aria-busy={loading || undefined}
      {...props}
      startIcon={loading ? <CircularProgress size={16} color="inherit" aria-label="Loading" /> : startIcon}
    />
  );
}
