import { Stack, Typography } from '@mui/material';
import { SvgError } from './svg-error.tsx';

/** Error message inside a form or dialog. */
export function ErrorBox({ privacyErrorCode }: { privacyErrorCode: string }) {
  return (
    <Stack
      direction="row"
      role="alert"
      sx={{
        alignItems: 'center',
        gap: 1,
        mt: 2,
        p: 1.5,
        border: 1,
        borderColor: 'redBase.80',
        borderRadius: 1,
        bgcolor: 'redBase.98',
        color: 'error.dark',
        '& svg': { flexShrink: 0 },
      }}
    >
      <SvgError />
      <Typography variant="body2">{privacyErrorCode}</Typography>
    </Stack>
  );
}
