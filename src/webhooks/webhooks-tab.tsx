import { Box, Button, Typography } from '@mui/material';
import { useState } from 'react';
import { useParams } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { RowMenu } from '../ui/menus/row-menu.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { StatusChip } from '../ui/status-chip.tsx';
import { type Column, DataTable } from '../ui/tables/data-table.tsx';
import { RowLink } from '../ui/tables/row-link.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { AddWebhookSubscriptionDialog } from './add-webhook-subscription-dialog.tsx';
import { DeleteWebhookSubscriptionDialog } from './webhook-dialogs.tsx';
import { eventTitle } from './webhook-rules.ts';
import {
  useUpdateWebhookSubscription,
  useWebhookSubscriptions,
  type WebhookSubscription,
} from './webhooks.ts';

/** The team's webhooks; only owners see this page. */
export function WebhooksTab() {
  const { teamId = '' } = useParams();
  const { data: webhooks, isLoadingError, refetch } = useWebhookSubscriptions(teamId);
  const [isCreating, setIsCreating] = useState(false);
  const [doomed, setDoomed] = useState<WebhookSubscription>();
  return (
    <>
      <PanelHead title="Webhooks">
        <Button
          variant="contained"
          size="small"
          startIcon={<AppIcon icon="mdi:plus" />}
          onClick={() => setIsCreating(true)}
        >
          Create
        </Button>
      </PanelHead>
      {isLoadingError && <NotLoaded message="The webhooks couldn't be loaded." onRetry={refetch} />}
      {webhooks?.length === 0 && (
        <Typography sx={{ p: 6, textAlign: 'center', color: 'text.secondary' }}>
          No webhooks configured yet. <br />
          Add a webhook to get started.
        </Typography>
      )}
      {!isLoadingError && webhooks?.length !== 0 && (
        <WebhooksTable teamId={teamId} webhooks={webhooks} onDelete={setDoomed} />
      )}
      {isCreating && <AddWebhookSubscriptionDialog teamId={teamId} onClose={() => setIsCreating(false)} />}
      {doomed && (
        <DeleteWebhookSubscriptionDialog
          teamId={teamId}
          webhook={doomed}
          onClose={() => setDoomed(undefined)}
        />
      )}
    </>
  );
}

interface TableProps {
  teamId: string;
  /** Undefined while the list is being read. */
  webhooks: WebhookSubscription[] | undefined;
  onDelete: (webhook: WebhookSubscription) => void;
}

function WebhooksTable({ teamId, webhooks, onDelete }: TableProps) {
  const hasRoom = useResponsive('up', 'md');
  const columns: Column<WebhookSubscription>[] = [
    {
      label: 'Name',
      width: 'minmax(0, 20fr)',
      cell: ({ $id, name }) => (
        <RowLink to={appRoutes.settings.webhook(teamId, $id)} state={{ subscriptionName: name }}>
          {name}
        </RowLink>
      ),
    },
    {
      label: 'Webhook Type',
      width: '174px',
      from: 'sm',
      cell: ({ eventTypes }) => eventTypes[0] && eventTitle[eventTypes[0]],
    },
    { label: 'Webhook URL', width: 'minmax(0, 30fr)', from: 'lg', cell: ({ url }) => url },
    {
      label: 'Status',
      width: '130px',
      align: 'right',
      cell: ({ status }) =>
        status === 'enabled' ? (
          <StatusChip label="Active" color="green" />
        ) : (
          <StatusChip label="Deactivated" color="grey" />
        ),
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: hasRoom ? '164px' : '56px',
      align: 'center',
      cell: (webhook) => (
        <RowActions teamId={teamId} webhook={webhook} hasRoom={hasRoom} onDelete={() => onDelete(webhook)} />
      ),
    },
  ];
  return (
    <DataTable
      label="Webhooks"
      columns={columns}
      rows={webhooks}
      getKey={({ $id }) => $id}
      placeholders={5}
    />
  );
}

interface RowActionsProps {
  teamId: string;
  webhook: WebhookSubscription;
  /** Whether a button fits beside the menu. */
  hasRoom: boolean;
  onDelete: () => void;
}

function RowActions({ teamId, webhook, hasRoom, onDelete }: RowActionsProps) {
  const { mutate, isPending } = useUpdateWebhookSubscription();
  const isActive = webhook.status === 'enabled';
  const label = isActive ? 'Deactivate' : 'Activate';
  const toggle = () =>
    mutate({
      teamId,
      subscriptionId: webhook.$id,
      change: { status: isActive ? 'disabled' : 'enabled' },
    });
  return (
    // Positioned, to lie above the link that covers the row.
    <Box
      sx={{
        position: 'relative',
        display: 'flex',
        alignItems: 'center',
        justifyContent: hasRoom ? 'flex-end' : 'center',
        gap: 0.5,
        pr: { md: 1 },
      }}
    >
      {hasRoom && (
        <LoadingButton size="small" loading={isPending} onClick={toggle}>
          {label}
        </LoadingButton>
      )}
      <RowMenu
        label={webhook.name}
        isPending={!hasRoom && isPending}
        actions={[
          ...(hasRoom ? [] : [{ label, icon: 'mdi:power' as const, onClick: toggle }]),
          {
            label: 'Delete Webhook',
            icon: 'material-symbols:delete-outline',
            onClick: onDelete,
            danger: true,
          },
        ]}
      />
    </Box>
  );
}
