import { Button, Divider, Drawer, Stack, Typography } from '@mui/material';
import { type ReactNode, useId, useState } from 'react';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { CloseButton } from '../ui/close-button.tsx';
import { getLongDateTime, getShortDate } from '../ui/dates.ts';
import { Loading } from '../ui/loading.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { type Column, DataTable } from '../ui/tables/data-table.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { DeliveryStatus } from './delivery-status.tsx';
import { JsonPreview } from './json-preview.tsx';
import {
  useGetWebhookDeliveryEvent,
  useListWebhooksDeliveries,
  useRetryDelivery,
  type WebhookDelivery,
} from './webhooks.ts';

interface Props {
  teamId: string;
  subscriptionId: string;
}

/** The messages that were sent to a webhook, newest first. */
export function DeliveriesTable(ids: Props) {
  const { data: deliveries, isLoadingError, refetch } = useListWebhooksDeliveries(ids);
  const [openId, setOpenId] = useState<string>();
  const open = deliveries?.find(({ $id }) => $id === openId);
  const hasRoom = useResponsive('up', 'lg');
  const columns: Column<WebhookDelivery>[] = [
    {
      label: 'Delivery Status',
      width: 'minmax(0, 45fr)',
      cell: ({ lastAttemptResponseStatus }) => <DeliveryStatus status={lastAttemptResponseStatus} />,
    },
    {
      label: 'Timestamp',
      width: 'minmax(0, 29fr)',
      from: 'sm',
      cell: ({ $updatedAt }) => getShortDate($updatedAt),
    },
    {
      label: 'Attempts',
      width: 'minmax(0, 26fr)',
      from: 'md',
      cell: ({ attempts }) => `(${attempts} ${attempts === 1 ? 'attemp' : 'attempts'})`,
    },
    {
      label: 'Actions',
      isLabelHidden: true,
      width: hasRoom ? '190px' : '124px',
      align: hasRoom ? 'right' : 'center',
      cell: (delivery) => (
        <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
          <RetryButton {...ids} delivery={delivery} isSmall={!hasRoom} />
          <Button size="small" variant="outlined" color="grey" onClick={() => setOpenId(delivery.$id)}>
            Details
          </Button>
        </Stack>
      ),
    },
  ];
  if (isLoadingError) return <NotLoaded message="The logs couldn't be loaded." onRetry={refetch} />;
  if (deliveries?.length === 0) {
    return (
      <Typography sx={{ p: 4, textAlign: 'center', color: 'text.secondary' }}>
        No logs to show yet.
      </Typography>
    );
  }
  return (
    <>
      <DataTable
        label="Webhook Logs"
        columns={columns}
        rows={deliveries}
        getKey={({ $id }) => $id}
        placeholders={5}
      />
      {open && <WebhookLog {...ids} delivery={open} onClose={() => setOpenId(undefined)} />}
    </>
  );
}

interface RetryButtonProps extends Props {
  delivery: WebhookDelivery;
  /** Shows only the icon. */
  isSmall?: boolean;
}

function RetryButton({ delivery, isSmall = false, ...ids }: RetryButtonProps) {
  const { mutate, isPending } = useRetryDelivery();
  if (delivery.state === 'delivered') return null;
  return (
    <LoadingButton
      size="small"
      variant="outlined"
      aria-label="Retry"
      loading={isPending}
      startIcon={<AppIcon icon="mdi:refresh" />}
      onClick={() => mutate({ ...ids, deliveryId: delivery.$id })}
      sx={isSmall ? { minWidth: 0, '& .MuiButton-startIcon': { m: 0 } } : undefined}
    >
      {!isSmall && 'Retry'}
    </LoadingButton>
  );
}

interface WebhookLogProps extends Props {
  delivery: WebhookDelivery;
  onClose: () => void;
}

/** Panel with one delivery and the message that was sent. */
function WebhookLog({ delivery, onClose, ...ids }: WebhookLogProps) {
  const titleId = useId();
  const {
    data: event,
    error,
    isLoadingError,
    refetch,
  } = useGetWebhookDeliveryEvent(ids.teamId, delivery.eventId);
  const { attempts, lastAttemptResponseStatus } = delivery;
  return (
    <Drawer
      open
      anchor="right"
      onClose={onClose}
      slotProps={{
        paper: { role: 'dialog', 'aria-labelledby': titleId, sx: { width: 500, maxWidth: '100%' } },
      }}
    >
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', px: 3, py: 1.5 }}>
        <Typography id={titleId} variant="h3" component="h2">
          Webhook Log
        </Typography>
        <CloseButton onClick={onClose} />
      </Stack>
      <Divider />
      <Stack component="dl" sx={{ gap: 1.5, m: 0, px: 3, py: 2 }}>
        <Fact label="Delivery Status">
          <DeliveryStatus status={lastAttemptResponseStatus} />
        </Fact>
        <Fact label="Timestamp">{event ? getLongDateTime(event.$createdAt) : '—'}</Fact>
        <Fact label="Status">{`(${attempts} ${attempts === 1 ? 'retry' : 'retries'})`}</Fact>
      </Stack>
      <Divider />
      {isLoadingError && (
        <NotLoaded
          message={formatErrorMessage(error, "What was sent couldn't be loaded.")}
          onRetry={refetch}
        />
      )}
      {!event && !isLoadingError && <Loading sx={{ flex: 1 }} />}
      {event && <JsonPreview data={event.payload} showLineNumbers={false} sx={{ flex: 1 }} />}
      {delivery.state !== 'delivered' && (
        <>
          <Divider />
          <Stack sx={{ p: 2 }}>
            <RetryButton {...ids} delivery={delivery} />
          </Stack>
        </>
      )}
    </Drawer>
  );
}

const Fact = ({ label, children }: { label: string; children: ReactNode }) => (
  <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', gap: 2 }}>
    <Typography component="dt" variant="body2" sx={{ fontWeight: 600 }}>
      {label}
    </Typography>
    <Typography component="dd" variant="body2" sx={{ m: 0, color: 'text.secondary' }}>
      {children}
    </Typography>
  </Stack>
);
