import { yupResolver } from '@hookform/resolvers/yup';
import { Button, IconButton, MenuItem, Typography } from '@mui/material';
import { useState } from 'react';
import { useForm } from 'react-hook-form';
import { object, string } from 'yup';
import { knowldgeHubUrls } from '../../core/help-center.ts';
import type { Account } from '../../core/records.ts';
import { settings } from '../../core/settings.ts';
import { LONGEST_MEMBER_NAME } from '../../core/text-limits.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { RHFSelect } from '../../ui/form/rhf-select.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { hasVisibleText } from '../../ui/text.ts';
import { useUpdateAccountDetails } from '../account-details.ts';
import { useGetReferralLinkQuery, useQueryIsReferralsEnabled } from '../referral-link.ts';
import { ReferralLinkDialog, useCopyReferralLink } from '../referral-link-dialog.tsx';
import { useRegions, useSetDefaultAccountRegion } from '../regions.ts';
import { ProfileSettingRow } from './profile-setting-row.tsx';

const NAME_HELP = {
  message:
    'Your name is required to assist in mapping transcript speakers for your calls. It is important that your name matches exactly what shows up in Zoom, Google Meets or Microsoft Teams in order to know who "you" are in the call.',
  article: knowldgeHubUrls.fullName,
};
const REGION_HELP = {
  message:
    'Your region should be set to the location where you make the most amount of calls to. For example I am physically located in Canada, but most of my phone calls are to the United Kingdom so my region will be UK.',
  article: knowldgeHubUrls.regionInfo,
};

/** Settings for the member's name, region and referral link. */
export function PersonalInfo({ account }: { account: Account }) {
  const { $id: accountId, name = '', prefs } = account;
  const [dialog, setDialog] = useState<'name' | 'region'>();
  const close = () => setDialog(undefined);
  const editButton = (what: 'name' | 'region') => (
    <Button
      size="small"
      variant="outlined"
      color="grey"
      aria-label={`Edit ${what}`}
      onClick={() => setDialog(what)}
    >
      Edit
    </Button>
  );
  return (
    <>
      <ProfileSettingRow
        icon="mdi:account-outline"
        label="Full Name"
        help={NAME_HELP}
        control={editButton('name')}
      >
        {name}
      </ProfileSettingRow>
      <ProfileSettingRow icon="mdi:world" label="Region" help={REGION_HELP} control={editButton('region')}>
        {prefs.defaultRegion?.name ?? 'Not set'}
      </ProfileSettingRow>
      <ReferralRow accountId={accountId} />
      {dialog === 'name' && <EditNameDialog accountId={accountId} name={name} onClose={close} />}
      {dialog === 'region' && (
        <RegionDialog accountId={accountId} code={prefs.defaultRegion?.code ?? ''} onClose={close} />
      )}
    </>
  );
}

interface DialogProps {
  accountId: string;
  onClose: () => void;
}

const EditNameSchema = object({
  name: string()
    .trim()
    .required('Name is required')
    .test('visible', 'Name is required', (name) => hasVisibleText(name)),
});

function EditNameDialog({ accountId, name, onClose }: DialogProps & { name: string }) {
  const { mutate } = useUpdateAccountDetails({ success: 'Your name has been updated successfully' });
  const methods = useForm({ resolver: yupResolver(EditNameSchema), defaultValues: { name } });
  return (
    <DialogFrame
      title="Edit Name"
      width={492}
      onClose={onClose}
      methods={methods}
      keptAs={`name ${accountId}`}
      submitLabel="Update"
      onSubmit={(values) => mutate({ accountId, ...values }, { onSuccess: onClose })}
    >
      <RHFTextField
        autoFocus
        name="name"
        label="Full Name"
        autoComplete="name"
        maxCharacters={LONGEST_MEMBER_NAME}
        helperText="This name will be displayed across all teams. We recommend using your real name."
      />
    </DialogFrame>
  );
}

const RegionSchema = object({ code: string().defined().required('Region is required') });

function RegionDialog({ accountId, code, onClose }: DialogProps & { code: string }) {
  const { data: regions, isLoadingError, refetch } = useRegions(accountId);
  const { mutate } = useSetDefaultAccountRegion();
  const methods = useForm({ resolver: yupResolver(RegionSchema), defaultValues: { code } });
  return (
    <DialogFrame
      title="Change Region"
      width={492}
      onClose={onClose}
      methods={methods}
      keptAs={`region ${accountId}`}
      submitLabel="Change"
      canSubmit={regions !== undefined}
      onSubmit={(values) => mutate(values, { onSuccess: onClose })}
    >
      {isLoadingError ? (
        <NotLoaded message="The regions couldn't be loaded." onRetry={refetch} />
      ) : (
        <RHFSelect name="code" label="Region" disabled={!regions}>
          {(regions ?? []).map((region) => (
            <MenuItem key={region.code} value={region.code}>
              {region.name} ({region.dialCode})
            </MenuItem>
          ))}
        </RHFSelect>
      )}
      <Typography variant="caption" component="p" sx={{ color: 'text.secondary' }}>
        Select the region you want to use. This will change the phone number format used.
      </Typography>
    </DialogFrame>
  );
}

/** The member's referral link; only shown where the referral programme is switched on. */
function ReferralRow({ accountId }: { accountId: string }) {
  const { data: isEnabled } = useQueryIsReferralsEnabled({ accountId });
  const { data: link = '' } = useGetReferralLinkQuery({ accountId });
  const copyLink = useCopyReferralLink();
  const [isOpen, setIsOpen] = useState(false);
  if (!isEnabled) return null;
  return (
    <>
      <ProfileSettingRow
        icon="material-symbols:featured-seasonal-and-gifts"
        label={link ? 'Your Unique Referral Link' : 'Generate Referral Link'}
        control={
          <Button
            size="small"
            variant="outlined"
            color="grey"
            onClick={() => (link ? copyLink(link) : setIsOpen(true))}
          >
            {link ? 'Copy Referral Link' : 'Generate Referral Link'}
          </Button>
        }
      >
        {link ||
          'We use PartnerStack to manage our referral program. That means, we will send them your email address to generate your unique referral link (securely, of course!).'}
        <br />
        Learn how Noterra's referral program works
        <IconButton
          size="small"
          href={`${settings.siteUrl}/referral-program`}
          target="_blank"
          rel="noopener noreferrer"
          aria-label="Open referral program in a new tab"
        >
          <AppIcon icon="material-symbols:open-in-new" fontSize="small" />
        </IconButton>
      </ProfileSettingRow>
      <ReferralLinkDialog
        accountId={accountId}
        open={isOpen}
        referralLink={link}
        onClose={() => setIsOpen(false)}
      />
    </>
  );
}
