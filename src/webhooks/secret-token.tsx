import { IconButton, InputAdornment, Stack, TextField } from '@mui/material';
import { useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { toHtml } from '../ui/clipboard/clipboard.ts';
import { useCopyAndTell } from '../ui/clipboard/copy-and-tell.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { RegenerateWebhookSecretSubscriptionDialog } from './webhook-dialogs.tsx';
import { useUpdateWebhookSubscription, type WebhookSubscription } from './webhooks.ts';

interface Props {
  teamId: string;
  webhook: WebhookSubscription;
}

/** The secret by which a webhook's receiver recognises Noterra; hidden until the member asks for it. */
export function SecretToken({ teamId, webhook }: Props) {
  const copy = useCopyAndTell();
  const [isShown, setIsShown] = useState(false);
  const [isRegenerating, setIsRegenerating] = useState(false);
  const { mutate, isPending } = useUpdateWebhookSubscription();
  const { $id: subscriptionId, secret } = webhook;
  return (
    <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'flex-end', gap: 1 }}>
      <TextField
        label="Secret Token"
        value={secret}
        type={isShown ? 'text' : 'password'}
        autoComplete="off"
        sx={{ flex: '1 1 120px' }}
        slotProps={{
          input: {
            readOnly: true,
            endAdornment: (
              <InputAdornment position="end">
                <IconButton
                  edge="end"
                  aria-label={isShown ? 'Hide secret' : 'Show secret'}
                  onClick={() => setIsShown(!isShown)}
                >
                  <AppIcon icon={isShown ? 'mdi:eye-outline' : 'mdi:eye-off-outline'} />
                </IconButton>
              </InputAdornment>
            ),
          },
        }}
      />
      <IconButton aria-label="Copy secret" onClick={() => copy(toHtml(secret), secret)} sx={{ mb: 0.5 }}>
        <AppIcon icon="mdi:content-copy" />
      </IconButton>
      <LoadingButton
        variant="outlined"
        color="grey"
        // Busy until the new secret has arrived: the one that is still shown may be invalid already.
        loading={isPending}
        disabled={isPending}
        sx={{ mb: 0.5 }}
        onClick={() => setIsRegenerating(true)}
      >
        Regenerate
      </LoadingButton>
      {isRegenerating && (
        <RegenerateWebhookSecretSubscriptionDialog
          webhook={webhook}
          onClose={() => setIsRegenerating(false)}
          onRegenerate={() => mutate({ teamId, subscriptionId, change: { rollSecret: true } })}
        />
      )}
    </Stack>
  );
}
