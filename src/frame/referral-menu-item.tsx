import { Divider, MenuItem } from '@mui/material';
import { useState } from 'react';
import { useGetReferralLinkQuery, useQueryIsReferralsEnabled } from '../profile/referral-link.ts';
import { ReferralLinkDialog, useCopyReferralLink } from '../profile/referral-link-dialog.tsx';
import { AppIcon } from '../ui/app-icon.tsx';

/** Menu item that makes the member's referral link, or copies it once there is one. */
export function ReferralMenuItem({ accountId, onDone }: { accountId: string; onDone: () => void }) {
  const { data: isEnabled = false } = useQueryIsReferralsEnabled({ accountId });
  const { data: referralLink = '' } = useGetReferralLinkQuery({ accountId });
  const [isDialogOpen, setIsDialogOpen] = useState(false);
  const copyLink = useCopyReferralLink();
  if (!isEnabled) return null;

  const choose = async () => {
    if (!referralLink) {
      setIsDialogOpen(true);
      return;
    }
    await copyLink(referralLink);
    onDone();
  };
  const closeDialog = () => {
    setIsDialogOpen(false);
    onDone();
  };

  return (
    <>
      <Divider />
      <MenuItem onClick={choose} sx={{ color: 'limeBase.40', '&, &:hover': { bgcolor: 'limeBase.96' } }}>
        <AppIcon icon="material-symbols:featured-seasonal-and-gifts" />
        {referralLink ? 'Copy Referral Link' : 'Generate Referral Link'}
        {referralLink && <AppIcon icon="material-symbols:copy-all-outline" sx={{ ml: 'auto' }} />}
      </MenuItem>
      {isDialogOpen && (
        <ReferralLinkDialog accountId={accountId} open referralLink={referralLink} onClose={closeDialog} />
      )}
    </>
  );
}
