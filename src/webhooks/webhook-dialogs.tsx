import { Typography } from '@mui/material';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { useDeleteWebhookSubscription, type WebhookSubscription } from './webhooks.ts';

interface Props {
  teamId: string;
  webhook: WebhookSubscription;
  onClose: () => void;
}

/** Asks before a webhook is deleted. Both dialogs here close at once; an alert tells the result. */
export function DeleteWebhookSubscriptionDialog({
  teamId,
  webhook,
  onClose,
  onDelete,
}: Props & { onDelete?: () => void }) {
  const { mutate } = useDeleteWebhookSubscription();
  return (
    <DialogFrame
      title="Delete Webhook"
      danger
      width={545}
      onClose={onClose}
      submitLabel="Delete"
      onSubmit={() => {
        mutate({ teamId, subscriptionId: webhook.$id });
        onClose();
        onDelete?.();
      }}
    >
      <Typography sx={{ overflowWrap: 'anywhere' }}>
        Are you sure you want to delete the webhook with url "<strong>{webhook.url}</strong>"?
      </Typography>
    </DialogFrame>
  );
}

interface RegenerateProps extends Pick<Props, 'webhook' | 'onClose'> {
  onRegenerate: () => void;
}

export function RegenerateWebhookSecretSubscriptionDialog({
  webhook,
  onClose,
  onRegenerate,
}: RegenerateProps) {
  return (
    <DialogFrame
      title="Regenerate Secret Token"
      danger
      width={545}
      onClose={onClose}
      submitLabel="Regenerate Token"
      onSubmit={() => {
        onRegenerate();
        onClose();
      }}
    >
      <Typography sx={{ overflowWrap: 'anywhere' }}>
        Are you sure you want to regenerate the secret token for the webhook with url "
        <strong>{webhook.url}</strong>"?
        <br />
        Any existing connections using the old token will stop working until updated with the new secret
        token.
      </Typography>
    </DialogFrame>
  );
}
