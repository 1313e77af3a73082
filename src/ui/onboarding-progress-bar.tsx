import { Box } from '@mui/material';

/** Thin progress bar; `progress` is in per cent. */
export function OnboardingProgressBar({ progress }: { progress: number }) {
  return (
    <Box
      role="progressbar"
      aria-label="Onboarding"
      aria-valuenow={progress}
      sx={{ width: '100%', height: 8, borderRadius: 1, bgcolor: 'grey.lightest', overflow: 'hidden' }}
    >
      <Box
        sx={{ height: '100%', borderRadius: 1, bgcolor: 'primary.main', transition: 'width 0.4s' }}
        style={{ width: `${progress}%` }}
      />
    </Box>
  );
}
