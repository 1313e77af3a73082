import { Button, Stack, Tooltip, Typography } from '@mui/material';
import { type ComponentProps, useState } from 'react';
import { useParams } from 'react-router';
import { useAccountContext } from '../../core/account.tsx';
import { settings } from '../../core/settings.ts';
import { type TeamMember, useTeamMembers } from '../../members/team-members.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { getIllustration } from '../../ui/illustrations.ts';
import { LoadingButton } from '../../ui/loading-button.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { CONTENT_HEIGHT } from '../../ui/styled-dialog.tsx';
import { useOneAtATime } from '../../ui/use-one-at-a-time.ts';
import { CollectRegulatoryInformationDialog } from './collect-regulatory-information-dialog.tsx';
import { ComplianceEmbed } from './compliance-embed.tsx';
import { NumberPurchaseSummaryDialog } from './number-purchase-summary-dialog.tsx';
import { useGetPhoneNumbers, usePurchasePhoneNumbers } from './phone-numbers.ts';
import { VoIPTable } from './phone-numbers-table.tsx';
import { type Claimed, PurchasePhoneNumbersDialog } from './purchase-phone-numbers-dialog.tsx';
import { PurchasedNote } from './purchased-note.tsx';
import { RegulatoryBundleDialog } from './regulatory-bundle-dialog.tsx';
import {
  type ComplianceInquiry,
  tellsApproval,
  useConfigureCustomerProfiles,
  useGetRegulatoryBundle,
} from './regulatory-bundles.ts';

const NO_MEMBERS: TeamMember[] = [];

const BUNDLE_HINT =
  'Some countries require regulatory bundle (ID + address) before VolP numbers can be approved and activated.';

interface Filing {
  title: string;
  inquiry: ComplianceInquiry;
}

/** Settings page for the team's phone numbers: who has them, and how to get more. */
export function VoIPTab() {
  const { teamId = '' } = useParams();
  const numbers = useGetPhoneNumbers(teamId);
  const members = useTeamMembers(teamId);
  const bundles = useGetRegulatoryBundle(teamId);
  const [dialog, setDialog] = useState<'claim' | 'bundles' | 'newBundle' | Filing>();
  const claim = usePurchasePhoneNumbers();
  const [claimed, setClaimed] = useState<Claimed>();
  const [purchased, setPurchased] = useState(0);
  const close = () => setDialog(undefined);
  const openBundles = () => setDialog('bundles');
  // One claim at a time: `mutate` ignores a second one.
  const claimButton = {
    loading: claim.isPending,
    disabled: claim.isPending,
    onClick: () => setDialog('claim'),
  };
  const fillInBundle = (inquiry?: ComplianceInquiry) =>
    setDialog(inquiry && { title: 'Add Regulatory Bundle', inquiry });
  /** Opens a dialog that took a while to prepare, unless the member has opened another one meanwhile. */
  const openIfFree = (next: typeof dialog) => setDialog((open) => open ?? next);
  // Not disabled meanwhile: the list is read again while its dialog is open, and the focus comes back here from it.
  const readBundles = useOneAtATime(() => bundles.refetch().then(() => openIfFree('bundles')));
  const isReading = numbers.isPending || members.isPending;

  return (
    <>
      <PanelHead title="Assign Phone Numbers">
        <Stack
          direction={{ xs: 'column', sm: 'row' }}
          sx={{ flexWrap: 'wrap', gap: 1, width: { xs: '100%', sm: 'auto' } }}
        >
          <TrustRegistration
            teamId={teamId}
            onInquiry={(inquiry) => openIfFree({ title: 'Trust Registration', inquiry })}
          />
          <Tooltip title={BUNDLE_HINT} placement="top" describeChild disableInteractive>
            <span style={{ display: 'grid' }}>
              <LoadingButton
                size="small"
                variant="outlined"
                color="grey"
                loading={bundles.isFetching}
                startIcon={<AppIcon icon="mdi:plus" />}
                onClick={readBundles}
              >
                Add a Regulatory Bundle
              </LoadingButton>
            </span>
          </Tooltip>
          <LoadingButton size="small" variant="contained" {...claimButton}>
            Claim Numbers
          </LoadingButton>
        </Stack>
      </PanelHead>
      {numbers.isLoadingError || members.isLoadingError ? (
        <NotLoaded
          message="The phone numbers couldn't be loaded."
          onRetry={() => {
            if (numbers.isLoadingError) numbers.refetch();
            if (members.isLoadingError) members.refetch();
          }}
        />
      ) : !isReading && numbers.data?.length === 0 ? (
        <EmptyVoIPTable onAddBundle={openBundles} claimButton={claimButton} />
      ) : (
        <VoIPTable
          teamId={teamId}
          numbers={isReading ? undefined : numbers.data}
          teamMembers={members.data?.memberships ?? NO_MEMBERS}
        />
      )}
      {dialog === 'claim' && (
        <PurchasePhoneNumbersDialog
          teamId={teamId}
          claim={claim}
          onClaimed={(result) => {
            setClaimed(result);
            setDialog((open) => (open === 'claim' ? undefined : open));
          }}
          onClose={close}
        />
      )}
      {claimed && !dialog && (
        <NumberPurchaseSummaryDialog
          results={claimed.results}
          selectedCountry={claimed.region}
          onClose={() => {
            setPurchased(claimed.results.filter(({ status }) => status === 'success').length);
            setClaimed(undefined);
          }}
          onAddBundle={() => {
            setClaimed(undefined);
            openBundles();
          }}
        />
      )}
      {dialog === 'bundles' && (
        <RegulatoryBundleDialog
          teamId={teamId}
          onClose={close}
          onAdd={() => setDialog('newBundle')}
          onResume={fillInBundle}
        />
      )}
      {dialog === 'newBundle' && (
        <CollectRegulatoryInformationDialog teamId={teamId} onClose={close} onStarted={fillInBundle} />
      )}
      {typeof dialog === 'object' && <FilingDialog {...dialog} onClose={close} />}
      {purchased > 0 && <PurchasedNote count={purchased} onClose={() => setPurchased(0)} />}
    </>
  );
}

interface TrustRegistrationProps {
  teamId: string;
  onInquiry: (inquiry: ComplianceInquiry) => void;
}

/** Button that opens the team's trust registration, or tells its state when there is nothing to fill in. */
function TrustRegistration({ teamId, onInquiry }: TrustRegistrationProps) {
  const { showAlert } = useAlertContext();
  const notificationEmail = useAccountContext().account?.email ?? '';
  const { mutate, isPending } = useConfigureCustomerProfiles();
  const register = () =>
    mutate(
      { teamId, notificationEmail },
      {
        onSuccess: ({ status, inquiry, message }) => {
          if (status === 200 && inquiry) onInquiry(inquiry);
          else if (status === 200) showAlert(COMPLETED, 'success');
          else if (status === 202 && message)
            showAlert(message, tellsApproval(message) ? 'success' : 'warning');
        },
      },
    );
  return (
    <LoadingButton
      size="small"
      variant="outlined"
      color="grey"
      loading={isPending}
      disabled={isPending}
      onClick={register}
    >
      Trust Registration
    </LoadingButton>
  );
}

const COMPLETED = `Your team's trust registration has already been completed and approved. If you require any changes please reach out to ${settings.supportEmail}`;

interface EmptyProps {
  onAddBundle: () => void;
  claimButton: ComponentProps<typeof LoadingButton>;
}

function EmptyVoIPTable({ onAddBundle, claimButton }: EmptyProps) {
  const button = { size: 'small', variant: 'outlined', color: 'grey' } as const;
  return (
    <Stack sx={{ alignItems: 'center', gap: 2, py: 4, textAlign: 'center' }}>
      <img
        src={getIllustration('empty-table')}
        alt="No phone numbers"
        style={{ width: 400, maxWidth: '100%' }}
      />
      <Typography>You have not purchased any numbers yet.</Typography>
      <Stack direction="row" sx={{ flexWrap: 'wrap', justifyContent: 'center', gap: 1 }}>
        <Tooltip title={BUNDLE_HINT} placement="top" describeChild disableInteractive>
          <Button {...button} startIcon={<AppIcon icon="mdi:plus" />} onClick={onAddBundle}>
            Add a Regulatory Bundle
          </Button>
        </Tooltip>
        <LoadingButton {...button} {...claimButton}>
          Purchase Numbers
        </LoadingButton>
      </Stack>
    </Stack>
  );
}

/** Dialog with the provider's form. Only the cross closes it, since the typed text is lost with it. */
const FilingDialog = ({ title, inquiry, onClose }: Filing & { onClose: () => void }) => (
  <DialogFrame isPersistent title={title} width={1200} onClose={onClose}>
    <div style={{ height: `min(720px, ${CONTENT_HEIGHT} - 100px)`, margin: '-16px -24px' }}>
      <ComplianceEmbed {...inquiry} />
    </div>
  </DialogFrame>
);
