import { Button, Link, Stack, Typography } from '@mui/material';
import { useParams } from 'react-router';
import { formatErrorMessage } from '../../core/api/error-texts.ts';
import { desktopBridge } from '../../core/desktop-bridge.ts';
import { ReadOnlyTooltip, usePermissions } from '../../core/permissions.tsx';
import { settings } from '../../core/settings.ts';
import { openSupportMail } from '../../core/support-mail.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { NotLoaded } from '../../ui/not-loaded.tsx';
import { PanelHead } from '../../ui/panel-head.tsx';
import { useCreateBillingPortal, useGetVoIPBillingDetails } from '../billing.ts';
import { BillingDetail, BillingSkeleton } from './billing-detail.tsx';

/** Settings page with the costs of the team's calls and numbers. */
export function BillingTab() {
  const { teamId = '' } = useParams();
  const { showAlert } = useAlertContext();
  const billing = useGetVoIPBillingDetails(teamId);
  const { data } = billing;
  const refresh = async () => {
    const { error } = await billing.refetch();
    if (error) showAlert(formatErrorMessage(error), 'error');
  };
  return (
    <>
      <BillingHeader teamId={teamId} />
      {billing.isPending && <BillingSkeleton />}
      {billing.isLoadingError && (
        <NotLoaded message="The billing details couldn't be loaded." onRetry={() => void billing.refetch()} />
      )}
      {data?.subscription && (
        <BillingDetail
          detail={data}
          subscription={data.subscription}
          updatedAt={billing.dataUpdatedAt}
          isUpdating={billing.isFetching}
          onRefresh={refresh}
        />
      )}
      {data !== undefined && !data?.subscription && (
        <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary' }}>
          There is currently no billing subscription for this team.
          <br />
          Please contact <Link href={`mailto:${settings.supportEmail}`}>{settings.supportEmail}</Link> for
          assistance.
        </Typography>
      )}
    </>
  );
}

function BillingHeader({ teamId }: { teamId: string }) {
  const { hasScope, isLoading } = usePermissions();
  const { showAlert } = useAlertContext();
  const { mutate } = useCreateBillingPortal();
  const canEdit = !isLoading && hasScope('billing.edit');

  const open = (address: string) => {
    const portal = window.open(address);
    if (portal) portal.opener = null;
    // The desktop application opens the address in the browser, so there is no window here to check.
    if (portal || desktopBridge) return;
    showAlert('Your browser kept the billing portal from opening.', 'warning', undefined, {
      label: 'Open',
      onClick: () => open(address),
    });
  };
  return (
    <PanelHead title="Billing">
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
        <Button size="small" variant="outlined" color="grey" onClick={() => openSupportMail('Billing')}>
          Contact Support
        </Button>
        <ReadOnlyTooltip readOnly={!canEdit}>
          <Button
            size="small"
            variant="outlined"
            color="grey"
            disabled={!canEdit}
            startIcon={<AppIcon icon="material-symbols:open-in-new" />}
            onClick={() => mutate({ teamId }, { onSuccess: open })}
          >
            Manage Billing
          </Button>
        </ReadOnlyTooltip>
      </Stack>
    </PanelHead>
  );
}
