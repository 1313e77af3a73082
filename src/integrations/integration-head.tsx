import { Box, IconButton, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { useDisconnect } from './connect.ts';
import type { IntegrationPart } from './integration-catalog.ts';
import { IntegrationLogo } from './integration-logo.tsx';
import { IntegrationStatus } from './integration-status.tsx';
import type { OfferedIntegration } from './offered-integrations.ts';

export interface IntegrationPlace {
  teamId: string;
  integration: OfferedIntegration;
}

/** Head of an integration's page, with its state and the buttons to connect it. */
export function IntegrationHead({
  teamId,
  integration,
  children,
}: IntegrationPlace & { children: ReactNode }) {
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
          <IntegrationStatus integration={integration} disconnectedTitle="Not Connected" />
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

/** Note on who may connect and disconnect a part: the team's needs more rights. */
export function useMayEdit({ parts, states }: OfferedIntegration) {
  const { hasScope } = usePermissions();
  return (part: IntegrationPart) =>
    parts.length > 1 && part === parts[0]
      ? states[0].editable === true && hasScope('integrations.edit_team')
      : hasScope('integrations.edit');
}

interface DisconnectButtonProps extends IntegrationPlace {
  part: IntegrationPart;
  children: string;
}

export function DisconnectButton({ teamId, integration, part, children }: DisconnectButtonProps) {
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

/** Buttons to disconnect the parts of a two-part integration, as far as they are connected. */
export function PartDisconnectButtons(place: IntegrationPlace) {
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
