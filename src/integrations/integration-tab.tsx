import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import IconButton from '@mui/material/IconButton';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { Link, useParams } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { ErrorBox } from '../ui/error-box.tsx';
import { FormProvider } from '../ui/form/form-provider.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useConnect, useDisconnect } from './connect.ts';
import { ConnectionFields, useConnectionForm } from './connection-fields.tsx';
import { useFlagsForm } from './flags-form.tsx';
import { type IntegrationPart, toSlug } from './integration-catalog.ts';
import type { FlagValues } from './integration-flags.ts';
import { calendarKeys } from './integration-groups.ts';
import { IntegrationLogo } from './integration-logo.tsx';
import { IntegrationStatus } from './integration-status.tsx';
import { type OfferedIntegration, offeredIntegrations, useWatchedIntegrations } from './team-integrations.ts';

/** Connects, sets up and disconnects one integration of the team. */
export function IntegrationTab() {
  const { teamId = '', integrationName = '' } = useParams();
  const { data, isLoadingError, refetch } = useWatchedIntegrations(teamId);
  if (isLoadingError) return <NotLoaded message="The integration couldn't be loaded." onRetry={refetch} />;
  if (!data) {
    return (
      <Box sx={{ display: 'grid', placeItems: 'center', minHeight: 320 }}>
        <CircularProgress aria-label="Loading" />
      </Box>
    );
  }
  const integration = offeredIntegrations(data).find(({ name }) => toSlug(name) === integrationName);
  if (!integration) {
    return (
      <Stack sx={{ alignItems: 'center', gap: 2, py: 8 }}>
        <Typography>No details found</Typography>
        <Button component={Link} to={appRoutes.settings.integrations(teamId)} variant="outlined" color="grey">
          All Integrations
        </Button>
      </Stack>
    );
  }
  const { parts, states } = integration;
  const place = { teamId, integration };
  const missing = states.findIndex(({ connected }) => !connected);
  const isCalendar = calendarKeys.includes(parts[0].key);
  if (parts.length === 1 && (missing < 0 || isCalendar)) return <ConfigForm {...place} />;
  if (missing < 0) {
    return (
      <>
        <Head {...place}>
          <PartDisconnectButtons {...place} />
        </Head>
        <NothingToSetUp integration={integration} />
      </>
    );
  }
  return <ConnectForm key={parts[missing]!.key} {...place} part={parts[missing]!} />;
}

interface Props {
  teamId: string;
  integration: OfferedIntegration;
}

function Head({ teamId, integration, children }: Props & { children: ReactNode }) {
  const { name, description } = integration;
  return (
    <Stack
      direction="row"
      sx={{
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 1.5,
        pb: 2,
        mb: 3,
        borderBottom: 1,
        borderColor: 'divider',
      }}
    >
      <IconButton
        component={Link}
        to={appRoutes.settings.integrations(teamId)}
        aria-label="All integrations"
        edge="start"
      >
        <AppIcon icon="mdi:arrow-left" />
      </IconButton>
      <IntegrationLogo name={name} />
      <Box sx={{ flex: '1 1 200px' }}>
        <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', columnGap: 1.5, rowGap: 0.5 }}>
          <Typography variant="h3" component="h2">
            {name}
          </Typography>
          <IntegrationStatus integration={integration} />
        </Stack>
        <Typography variant="body2" color="textSecondary">
          {description}
        </Typography>
      </Box>
      <Stack direction="row" sx={{ flexWrap: 'wrap', gap: 1 }}>
        {children}
      </Stack>
    </Stack>
  );
}

/** Who may connect and disconnect a part: the team's is for fewer. */
function useMayEdit({ parts, states }: OfferedIntegration) {
  const { hasScope } = usePermissions();
  return (part: IntegrationPart) =>
    parts.length > 1 && part === parts[0]
      ? states[0].editable === true && hasScope('integrations.edit_team')
      : hasScope('integrations.edit');
}

interface DisconnectButtonProps extends Props {
  part: IntegrationPart;
  children: string;
}

function DisconnectButton({ teamId, integration, part, children }: DisconnectButtonProps) {
  const { mutate, isPending } = useDisconnect();
  const mayEdit = useMayEdit(integration)(part);
  return (
    <ReadOnlyTooltip readOnly={!mayEdit}>
      <LoadingButton
        variant="outlined"
        color="error"
        disabled={!mayEdit}
        loading={isPending}
        onClick={() => mutate({ teamId, type: part.key })}
      >
        {children}
      </LoadingButton>
    </ReadOnlyTooltip>
  );
}

/** Of an integration in two parts, for those that are connected. */
function PartDisconnectButtons(place: Props) {
  const [team, member] = place.integration.parts;
  const [teamState, memberState] = place.integration.states;
  return (
    <>
      {member && teamState.connected && memberState?.connected && (
        <DisconnectButton {...place} part={member}>
          Disconnect Account
        </DisconnectButton>
      )}
      {member && teamState.connected && (
        <DisconnectButton {...place} part={team}>
          Disconnect Team
        </DisconnectButton>
      )}
    </>
  );
}

function ConnectForm({ teamId, integration, part }: Props & { part: IntegrationPart }) {
  const methods = useConnectionForm(part.fields);
  const { connect, isPending } = useConnect();
  const mayEdit = useMayEdit(integration)(part);
  const { name, parts, states } = integration;
  const state = states[parts.indexOf(part)];
  const ofWhom = part === parts[0] ? 'Team' : 'Account';
  return (
    <FormProvider methods={methods} onSubmit={(values) => connect({ teamId, part, values })}>
      <Head teamId={teamId} integration={integration}>
        <ReadOnlyTooltip readOnly={!mayEdit}>
          <LoadingButton type="submit" variant="contained" disabled={!mayEdit} loading={isPending}>
            {parts.length > 1 ? `Connect ${ofWhom}` : 'Connect'}
          </LoadingButton>
        </ReadOnlyTooltip>
        <PartDisconnectButtons teamId={teamId} integration={integration} />
      </Head>
      <Stack sx={{ gap: 2, maxWidth: 560 }}>
        {state?.status === 'error' && (
          <ErrorBox privacyErrorCode={`${name} no longer lets Noterra in. Please connect it again.`} />
        )}
        {part.hasConsent && part.fields.length === 0 && <ConsentNote />}
        <ConnectionFields fields={part.fields} />
      </Stack>
    </FormProvider>
  );
}

const ConsentNote = () => (
  <Stack sx={{ gap: 1 }}>
    <Typography variant="h4" component="h3">
      Connect Your Account
    </Typography>
    <Typography>This integration uses secure sign-in (OAuth) using to connect.</Typography>
    <Typography>Click Connect to sign in and authorize access.</Typography>
    <Typography>You'll be able to configure settings after the connection is complete.</Typography>
  </Stack>
);

function NothingToSetUp({ integration: { category } }: Pick<Props, 'integration'>) {
  return (
    <Typography>
      This integration is connected and doesn't require any configuration.
      {category === 'voip' && (
        <>
          <br />
          All recorded calls from this phone system will now be automatically imported and processed.
        </>
      )}
    </Typography>
  );
}

/** The settings of a connected integration. Those of a calendar can be chosen before. */
function ConfigForm({ teamId, integration }: Props) {
  const [part] = integration.parts;
  const { connected } = integration.states[0];
  const { methods, flags, save, isSaving, content } = useFlagsForm({ teamId, integrationType: part.key });
  const { connect, isPending } = useConnect();
  const mayEdit = useMayEdit(integration)(part);
  const { isDirty } = methods.formState;
  const submit = (values: FlagValues) => {
    const next = connected ? undefined : () => void connect({ teamId, part, values: {} });
    return isDirty || !next ? save(values, next) : next();
  };
  return (
    <FormProvider methods={methods} onSubmit={submit}>
      <Head teamId={teamId} integration={integration}>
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
      </Head>
      {flags?.length === 0 ? (
        <NothingToSetUp integration={integration} />
      ) : (
        <Stack sx={{ gap: 2, maxWidth: 560 }}>{content}</Stack>
      )}
    </FormProvider>
  );
}
