import { Button, Stack, Typography } from '@mui/material';
import { Link, useParams } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { ConnectForm, ConsentNote } from './connect-form.tsx';
import { calendarKeys, toSlug } from './integration-catalog.ts';
import { IntegrationHead, PartDisconnectButtons } from './integration-head.tsx';
import { IntegrationItemConfigForm, NothingToSetUp } from './integration-item-config-form.tsx';
import { offeredIntegrations } from './offered-integrations.ts';
import { useWatchedIntegrations } from './team-integrations.ts';

/** Page to connect, set up and disconnect one integration of the team. */
export function IntegrationItemDetailsTab() {
  const { teamId = '', integrationName = '' } = useParams();
  const { data, isLoadingError, refetch } = useWatchedIntegrations(teamId);
  if (isLoadingError) return <NotLoaded message="The integration couldn't be loaded." onRetry={refetch} />;
  if (!data) {
    return <Loading sx={{ minHeight: 320 }} />;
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
  if (parts.length === 1 && (missing < 0 || isCalendar)) {
    return <IntegrationItemConfigForm key={parts[0].key} {...place} />;
  }
  if (missing < 0) {
    return (
      <>
        <IntegrationHead {...place}>
          <PartDisconnectButtons {...place} />
        </IntegrationHead>
        <Stack sx={{ gap: 2 }}>
          {parts[0].hasConsent && <ConsentNote />}
          <NothingToSetUp category={integration.category} />
        </Stack>
      </>
    );
  }
  return <ConnectForm key={parts[missing]!.key} {...place} part={parts[missing]!} />;
}
