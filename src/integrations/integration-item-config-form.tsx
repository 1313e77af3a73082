import { Stack, Typography } from '@mui/material';
import { LocalNote } from '../core/local-note.tsx';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import { useConnect } from './connect.ts';
import { LockedOut } from './connect-form.tsx';
import type { FlagValues } from './integration-flags.ts';
import { DisconnectButton, IntegrationHead, type IntegrationPlace, useMayEdit } from './integration-head.tsx';
import type { OfferedIntegration } from './offered-integrations.ts';
import { useConfigIntegration } from './use-config-integration.tsx';

/** Settings of a connected integration. Those of a calendar can be chosen before it is connected. */
export function IntegrationItemConfigForm({ teamId, integration }: IntegrationPlace) {
  const [part] = integration.parts;
  const { connected } = integration.states[0];
  const { methods, discard, flags, save, isSaving, content } = useConfigIntegration({
    teamId,
    integrationType: part.key,
  });
  const { connect, isPending } = useConnect();
  const mayEdit = useMayEdit(integration)(part);
  const { isDirty } = methods.formState;
  useUnsavedText(isDirty);
  const submit = (values: FlagValues) => {
    const next = connected ? undefined : () => void connect({ teamId, part, values: {} });
    return isDirty || !next ? save(values, next) : next();
  };
  return (
    <FormProvider methods={methods} onSubmit={submit}>
      <IntegrationHead teamId={teamId} integration={integration}>
        {isDirty && (
          <SteadyButton variant="outlined" color="grey" disabled={isSaving} onClick={discard}>
            Cancel
          </SteadyButton>
        )}
        {connected && (
          <DisconnectButton teamId={teamId} integration={integration} part={part}>
            Disconnect
          </DisconnectButton>
        )}
        <ReadOnlyTooltip readOnly={!mayEdit}>
          <LoadingButton
            type="submit"
            variant="contained"
            disabled={!mayEdit || (connected && !isDirty)}
            loading={isSaving || isPending}
          >
            {connected ? 'Update' : 'Connect'}
          </LoadingButton>
        </ReadOnlyTooltip>
      </IntegrationHead>
      {flags?.length === 0 ? (
        <NothingToSetUp category={integration.category} />
      ) : (
        <Stack sx={{ gap: 2, maxWidth: 560 }}>
          <LockedOut name={integration.name} state={integration.states[0]} />
          {content}
        </Stack>
      )}
    </FormProvider>
  );
}

export const NothingToSetUp = ({ category }: Pick<OfferedIntegration, 'category'>) => (
  <Typography component="div">
    This integration is connected and doesn't require any configuration.
    {category === 'voip' ? (
      <>
        <br />
        All recorded calls from this phone system will now be automatically imported and processed.
        <LocalNote>The local service stands for this system, and has no calls to import.</LocalNote>
      </>
    ) : (
      <LocalNote>The local service stands for this system.</LocalNote>
    )}
  </Typography>
);
