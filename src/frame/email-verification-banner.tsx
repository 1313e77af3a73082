import { Stack, Typography } from '@mui/material';
import { useVerificationMail } from '../profile/email-verification.ts';
import { SteadyButton } from '../ui/steady-button.tsx';

/** Banner that reminds a member to verify the e-mail address, and mails the link. */
export function EmailVerificationBanner({ accountId }: { accountId: string }) {
  const { sendMail, waitingText } = useVerificationMail(accountId, 'Verification email sent');
  return (
    <Stack
      direction="row"
      role="region"
      aria-label="Email verification"
      sx={{ gap: 2, px: 2, py: 1, alignItems: 'center', justifyContent: 'center', bgcolor: 'error.main' }}
    >
      <Typography sx={{ color: 'common.white' }}>You dont have your email verified.</Typography>
      <SteadyButton
        size="small"
        variant="contained"
        disabled={waitingText !== undefined}
        onClick={sendMail}
        sx={{ flexShrink: 0, '&, &:hover': { bgcolor: 'common.white', color: 'error.dark' } }}
      >
        {waitingText ?? 'Verify Now'}
      </SteadyButton>
    </Stack>
  );
}
