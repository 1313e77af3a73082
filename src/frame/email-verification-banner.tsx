import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useSendVerificationEmail, VERIFICATION_LOCK } from '../profile/email-verification.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../ui/time-lock.ts';

/** Reminds a member to verify the e-mail address, and mails the link. */
export function EmailVerificationBanner({ accountId }: { accountId: string }) {
  const { showAlert } = useAlertContext();
  const { mutate } = useSendVerificationEmail();
  const lock = useSessionStorageWithTimeout(VERIFICATION_LOCK.key, VERIFICATION_LOCK.seconds);

  const sendLink = () => {
    const onSuccess = () => {
      showAlert('Verification email sent', 'success');
      lock.startTimer();
    };
    mutate({ accountId }, { onSuccess });
  };

  return (
    <Stack
      direction="row"
      role="region"
      aria-label="Email verification"
      sx={{ gap: 2, px: 2, py: 1, alignItems: 'center', justifyContent: 'center', bgcolor: 'error.main' }}
    >
      <Typography sx={{ color: 'common.white' }}>You dont have your email verified.</Typography>
      <Button
        size="small"
        variant="contained"
        disabled={!lock.timeoutPassed}
        onClick={sendLink}
        sx={{ '&, &:hover': { bgcolor: 'common.white', color: 'error.dark' } }}
      >
        {lock.timeoutPassed ? 'Verify Now' : `Resend email in ${formatTimeLeft(lock.timeLeft)}`}
      </Button>
    </Stack>
  );
}
