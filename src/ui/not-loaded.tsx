import { Box, Button, Stack, Typography } from '@mui/material';

interface Props {
  message: string;
  onRetry: () => void;
}

/** Stands where a list would be, so that one that couldn't be read isn't taken for an empty one. */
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

/** Stands in a line of its own where one value would be, so that it isn't taken for an empty or the usual one. */
export const NotRead = ({ onRetry }: Pick<Props, 'onRetry'>) => (
  <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, color: 'error.main', typography: 'body2' }}>
    Couldn't be loaded.
    <Button size="small" variant="outlined" color="grey" onClick={() => onRetry()}>
      Try again
    </Button>
  </Box>
);
