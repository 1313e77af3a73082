import { Stack, Typography } from '@mui/material';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { ErrorBox } from '../ui/error-box.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import { useConnect } from './connect.ts';
import { ConnectionFields, useConnectionForm } from './connection-fields.tsx';
import type { IntegrationPart } from './integration-catalog.ts';
import {
  IntegrationHead,
  type IntegrationPlace,
  PartDisconnectButtons,
  useMayEdit,
} from './integration-head.tsx';
import type { IntegrationConnection } from './team-integrations.ts';

/** Page of an integration of which a part is still to be connected. */
export function ConnectForm({ teamId, integration, part }: IntegrationPlace & { part: IntegrationPart }) {
  const methods = useConnectionForm(part.fields);
  const { connect, isPending } = useConnect();
  const { isDirty } = methods.formState;
  // The way to a consent page must not be held up by a question about unsaved text.
  useUnsavedText(isDirty && !part.hasConsent);
  const mayEdit = useMayEdit(integration)(part);
  const { name, parts, states } = integration;
  const state = states[parts.indexOf(part)];
  const ofWhom = part === parts[0] ? 'Team' : 'Account';
  return (
    <FormProvider methods={methods} onSubmit={(values) => connect({ teamId, part, values })}>
      <IntegrationHead teamId={teamId} integration={integration}>
        {isDirty && (
          <SteadyButton variant="outlined" color="grey" disabled={isPending} onClick={() => methods.reset()}>
            Cancel
          </SteadyButton>
        )}
        <ReadOnlyTooltip readOnly={!mayEdit}>
          <LoadingButton type="submit" variant="contained" disabled={!mayEdit} loading={isPending}>
            {parts.length > 1 ? `Connect ${ofWhom}` : 'Connect'}
          </LoadingButton>
        </ReadOnlyTooltip>
        <PartDisconnectButtons teamId={teamId} integration={integration} />
      </IntegrationHead>
      <Stack sx={{ gap: 2, maxWidth: 560 }}>
        <LockedOut name={name} state={state} />
        {parts[0].hasConsent && parts[0].fields.length === 0 && <ConsentNote />}
        <ConnectionFields fields={part.fields} />
      </Stack>
    </FormProvider>
  );
}

/** Reason why a system has to be connected again; nothing while it lets Noterra in. */
export const LockedOut = ({ name, state }: { name: string; state?: IntegrationConnection }) =>
  state?.status === 'error' && (
    <ErrorBox privacyErrorCode={`${name} no longer lets Noterra in. Please connect it again.`} />
  );

/** Note on how a system that asks for consent is connected. With two parts it stays, whichever is connected. */
export const ConsentNote = () => (
  <Stack sx={{ gap: 1 }}>
    <Typography variant="h4" component="h3">
      Connect Your Account
    </Typography>
    <Typography>This integration uses secure sign-in (OAuth) using to connect.</Typography>
    <Typography>Click Connect to sign in and authorize access.</Typography>
    <Typography>You'll be able to configure settings after the connection is complete.</Typography>
  </Stack>
);
