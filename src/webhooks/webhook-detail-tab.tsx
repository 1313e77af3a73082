import { yupResolver } from '@hookform/resolvers/yup';
import {
  Box,
  Button,
  Chip,
  Divider,
  FormControlLabel,
  Paper,
  Stack,
  TextField,
  Typography,
} from '@mui/material';
import { useState } from 'react';
import { Link, useNavigate, useParams } from 'react-router';
import { boolean } from 'yup';
import { appRoutes } from '../core/app-routes.ts';
import { LocalNote } from '../core/local-note.tsx';
import { OpenedRecord } from '../core/opened-record.tsx';
import { LONGEST_WEBHOOK_NAME } from '../core/text-limits.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { RHFSwitch } from '../ui/form/rhf-switch.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { useStoredForm } from '../ui/form/stored-form.ts';
import { LoadingButton } from '../ui/loading-button.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import { DeliveriesTable } from './deliveries-table.tsx';
import { JsonPreview } from './json-preview.tsx';
import { SecretToken } from './secret-token.tsx';
import { DeleteWebhookSubscriptionDialog } from './webhook-dialogs.tsx';
import { eventTitle, webhookRules } from './webhook-rules.ts';
import {
  useGetPayloadSample,
  useGetWebhookSubscriptionById,
  useUpdateWebhookSubscription,
  type WebhookSubscription,
} from './webhooks.ts';

/** Page of one webhook: its settings and its deliveries. */
export function WebhookDetailTab() {
  const { teamId = '', webhookId = '' } = useParams();
  const query = useGetWebhookSubscriptionById({ teamId, subscriptionId: webhookId });
  return (
    <OpenedRecord query={query} subject="Webhook">
      {(webhook) => (
        <>
          <EditWebhookSubscription key={webhook.$id} teamId={teamId} webhook={webhook} />
          <Typography variant="h4" component="h3" sx={{ mt: 4, mb: 1 }}>
            Webhook Logs
          </Typography>
          <LocalNote>Nothing is sent to your address: the local service plays its answers.</LocalNote>
          <DeliveriesTable teamId={teamId} subscriptionId={webhookId} />
        </>
      )}
    </OpenedRecord>
  );
}

interface Props {
  teamId: string;
  webhook: WebhookSubscription;
}

const NAME_LIMIT = { htmlInput: { maxLength: LONGEST_WEBHOOK_NAME } };

const rules = webhookRules.pick(['name', 'url']).shape({ isActive: boolean().required() });

function EditWebhookSubscription({ teamId, webhook }: Props) {
  const { $id: subscriptionId, name, url, status, eventTypes } = webhook;
  const navigate = useNavigate();
  const { methods, beginSave, discard } = useStoredForm({
    resolver: yupResolver(rules),
    values: { name, url, isActive: status === 'enabled' },
  });
  const { isDirty, dirtyFields } = methods.formState;
  useUnsavedText(isDirty);
  const { mutate, isPending } = useUpdateWebhookSubscription();
  const { data: sample } = useGetPayloadSample(teamId, eventTypes[0]);
  const [isDeleting, setIsDeleting] = useState(false);
  return (
    <FormProvider
      methods={methods}
      onSubmit={(values) => {
        const change = {
          ...(dirtyFields.name && { name: values.name }),
          ...(dirtyFields.url && { url: values.url }),
          ...(dirtyFields.isActive && {
            status: values.isActive ? ('enabled' as const) : ('disabled' as const),
          }),
        };
        return mutate(
          { teamId, subscriptionId, change },
          {
            // The settings menu takes the webhook's name from here.
            onSuccess: () => navigate('.', { replace: true, state: { subscriptionName: values.name } }),
            onSettled: beginSave(values),
          },
        );
      }}
    >
      <PanelHead title={name} isSticky={isDirty}>
        {isDirty ? (
          <>
            <Button variant="outlined" color="grey" size="small" onClick={discard}>
              Cancel
            </Button>
            <LoadingButton type="submit" variant="contained" size="small" loading={isPending}>
              Save
            </LoadingButton>
          </>
        ) : (
          <Button
            component={Link}
            to={appRoutes.settings.webhooks(teamId)}
            size="small"
            startIcon={<AppIcon icon="mdi:arrow-left" />}
          >
            All Webhooks
          </Button>
        )}
      </PanelHead>
      <Box sx={{ display: 'grid', gridTemplateColumns: { sm: 'minmax(0, 1fr) minmax(0, 1fr)' }, gap: 3 }}>
        <Stack sx={{ gap: 2 }}>
          <RHFTextField
            name="name"
            label="Webhook Name"
            placeholder="Enter a descriptive name for the webhook"
            slotProps={NAME_LIMIT}
          />
          <TextField
            label="Webhook Type"
            value={eventTypes.map((type) => eventTitle[type]).join(', ')}
            disabled
            helperText="Once a meeting ends, all related information, including recordings, summaries, notes, transcripts, and attachments, will be automatically sent to this URL."
          />
          <RHFTextField
            name="url"
            label="Webhook URL"
            placeholder="Enter your destination URL (https://example.com/webhooks)"
          />
          <SecretToken teamId={teamId} webhook={webhook} />
          <Divider />
          <Stack direction="row" sx={{ flexWrap: 'wrap', justifyContent: 'space-between', gap: 1 }}>
            <FormControlLabel
              control={<RHFSwitch name="isActive" />}
              label="Activate Webhook"
              slotProps={{ typography: { sx: { fontWeight: 600 } } }}
            />
            <Button color="error" size="small" onClick={() => setIsDeleting(true)}>
              Delete Webhook
            </Button>
          </Stack>
        </Stack>
        <Paper
          variant="outlined"
          sx={{ position: 'relative', height: { xs: 500, sm: 'auto' }, minHeight: 400 }}
        >
          <Stack sx={{ position: 'absolute', inset: 0, p: 1.5, gap: 1 }}>
            <Chip variant="outlined" label="Preview" sx={{ alignSelf: 'flex-start' }} />
            <JsonPreview data={sample} sx={{ flex: 1 }} />
          </Stack>
        </Paper>
      </Box>
      {isDeleting && (
        <DeleteWebhookSubscriptionDialog
          teamId={teamId}
          webhook={webhook}
          onClose={() => setIsDeleting(false)}
          onDelete={() => navigate(appRoutes.settings.webhooks(teamId), { replace: true })}
        />
      )}
    </FormProvider>
  );
}
