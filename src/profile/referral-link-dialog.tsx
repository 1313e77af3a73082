import { Button, DialogActions, DialogContent, DialogTitle, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { writeToClipboard } from '../ui/clipboard/write-to-clipboard.ts';
import { CloseButton } from '../ui/close-button.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';
import { useCreateReferralLink } from './referral-link.ts';

export function useCopyReferralLink() {
  const { showAlert } = useAlertContext();
  return async (link: string) => {
    if (await writeToClipboard({ 'text/plain': link })) {
      showAlert('Linked copied! Go ahead and share the love.', 'success');
    } else {
      console.error('Error copying to clipboard');
      showAlert('Failed to copy link', 'error');
    }
  };
}

interface ReferralLinkDialogProps {
  accountId: string;
  open: boolean;
  /** The member's link; empty if there is none yet. */
  referralLink: string;
  onClose: () => void;
}

/** Dialog that creates a referral link and then offers to copy it. */
export function ReferralLinkDialog({ accountId, open, referralLink, onClose }: ReferralLinkDialogProps) {
  const { showAlert } = useAlertContext();
  const { mutateAsync, isPending } = useCreateReferralLink();
  const copyLink = useCopyReferralLink();

  const generate = () => {
    if (isPending) return;
    const text = "Oops, we couldn't generate your referral link just now. Try again when you're ready.";
    // A promise, not a callback, so that the alert appears even if the dialog was closed meanwhile.
    mutateAsync({ accountId }).catch(() => showAlert(text, 'error'));
  };
  const copyAndClose = async () => {
    await copyLink(referralLink);
    onClose();
  };

  return (
    <StyledDialog
      open={open}
      onClose={onClose}
      // Keeps keys from the menu that opened the dialog.
      onKeyDown={(event) => event.stopPropagation()}
      aria-labelledby="referral-title"
      sx={{ '& .MuiDialog-paper': { width: 492 } }}
    >
      <DialogTitle component="div">
        <Typography id="referral-title" variant="h2">
          {referralLink ? 'Referral Link Generated' : 'Generate Referral Link'}
        </Typography>
        <Typography color="textSecondary">
          Love Noterra? Spread the word and earn rewards when your friends subscribe.
        </Typography>
      </DialogTitle>
      <CloseButton onClick={onClose} sx={{ position: 'absolute', top: 16, right: 16 }} />
      {referralLink ? (
        <>
          <DialogContent>
            <Notice color="limeBase" icon={<AppIcon icon="material-symbols:featured-seasonal-and-gifts" />}>
              <Typography sx={{ fontWeight: 'bold' }}>Your Unique Referral Link</Typography>
              <Typography sx={{ overflowWrap: 'anywhere' }}>{referralLink}</Typography>
            </Notice>
          </DialogContent>
          <DialogActions sx={{ '& > *': { flex: 1 } }}>
            <Button variant="outlined" color="grey" onClick={onClose}>
              Cancel
            </Button>
            <Button
              variant="contained"
              startIcon={<AppIcon icon="material-symbols:copy-all-outline" />}
              onClick={copyAndClose}
            >
              Copy Link
            </Button>
          </DialogActions>
        </>
      ) : (
        <>
          <DialogContent>
            <Notice color="goldBase" icon={<AppIcon icon="mdi:alert-outline" />}>
              We use PartnerStack to manage our referral program. That means, we will send them your email
              address to generate your unique referral link. (securely, of course!)
            </Notice>
          </DialogContent>
          <DialogActions>
            <Button variant="outlined" color="grey" onClick={onClose}>
              Cancel
            </Button>
            <LoadingButton variant="contained" loading={isPending} onClick={generate}>
              {isPending ? 'Generating Link' : 'Generate Link'}
            </LoadingButton>
          </DialogActions>
        </>
      )}
    </StyledDialog>
  );
}

function Notice({ color, icon, children }: { color: string; icon: ReactNode; children: ReactNode }) {
  return (
    <Stack
      direction="row"
      sx={{
        gap: 1.5,
        p: 2,
        border: 1,
        borderColor: `${color}.70`,
        borderRadius: 1,
        bgcolor: `${color}.96`,
        '& svg': { color: `${color}.30` },
      }}
    >
      {icon}
      <Typography component="div">{children}</Typography>
    </Stack>
  );
}
