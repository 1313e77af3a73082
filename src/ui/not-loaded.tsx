import { Box, Button, Stack, Typography } from '@mui/material';

interface Props {
  message: string;
  onRetry: () => void;
}

/** Message in place of a list that couldn't be read, so that it isn't taken for an empty one. */
export function NotLoaded({ message, onRetry }: Props) {
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, p: 4, textAlign: 'center' }}>
      <Typography sx={{ color: 'text.secondary' }}>{message}</Typography>
      <Button variant="outlined" color="grey" size="small" onClick={onRetry}>
        Try again
      </Button>
    </Stack>
  );
}

/** Line in place of a value that couldn't be read, so that it isn't taken for an empty or default one. */
export const NotRead = ({ onRetry }: Pick<Props, 'onRetry'>) => (
  <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, color: 'error.dark', typography: 'body2' }}>
    Couldn't be loaded.
    <Button size="small" variant="outlined" color="grey" onClick={() => onRetry()}>
      Try again
    </Button>
  </Box>
);
