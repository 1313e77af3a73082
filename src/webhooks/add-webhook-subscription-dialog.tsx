import { yupResolver } from '@hookform/resolvers/yup';
import { Stack } from '@mui/material';
import { useForm } from 'react-hook-form';
import { LONGEST_WEBHOOK_NAME } from '../core/text-limits.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { SelectFieldInput } from '../ui/form/select-field-input.tsx';
import { eventTitle, webhookRules } from './webhook-rules.ts';
import { useAddWebhookSubscription } from './webhooks.ts';

const EVENT_OPTIONS = Object.keys(eventTitle).map((value) => ({ value, label: value }));

export function AddWebhookSubscriptionDialog({ teamId, onClose }: { teamId: string; onClose: () => void }) {
  const { mutate, errorText } = useAddWebhookSubscription();
  const methods = useForm({
    resolver: yupResolver(webhookRules),
    defaultValues: { name: '', url: '', eventTypes: [] },
  });
  return (
    <DialogFrame
      title="Create Webhook"
      dividers
      onClose={onClose}
      methods={methods}
      keptAs={`new webhook ${teamId}`}
      submitLabel="Create"
      onSubmit={(content) => mutate({ teamId, ...content }, { onSuccess: onClose })}
      error={errorText}
    >
      <Stack sx={{ gap: 2 }}>
        <RHFTextField
          autoFocus
          name="name"
          label="Name"
          placeholder="My Webhook"
          slotProps={{ htmlInput: { maxLength: LONGEST_WEBHOOK_NAME } }}
        />
        <RHFTextField name="url" label="URL" placeholder="https://example.com/webhooks" />
        <SelectFieldInput
          name="eventTypes"
          label="Event Types"
          placeholder="Select events"
          options={EVENT_OPTIONS}
          isMultiValue
        />
      </Stack>
    </DialogFrame>
  );
}
