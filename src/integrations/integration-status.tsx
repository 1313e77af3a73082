import { Box, Tooltip } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { StatusChip, type StatusColor } from '../ui/status-chip.tsx';
import type { OfferedIntegration } from './offered-integrations.ts';
import type { IntegrationConnection } from './team-integrations.ts';

const STATUSES: Record<string, { title: string; color: StatusColor }> = {
  connected: { title: 'Connected', color: 'green' },
  configuration_pending: { title: 'Configuration Pending', color: 'gold' },
  error: { title: 'Error', color: 'red' },
  disconnected: { title: 'Disconnected', color: 'grey' },
};

/** Title and colour of a state. The service may come to know more states than this page. */
const lookOf = ({ status }: IntegrationConnection) =>
  STATUSES[status] ?? { title: '', color: 'grey' as const };

interface Props {
  integration: OfferedIntegration;
  /** Replaces "Disconnected". */
  disconnectedTitle?: string;
}

/** State of an integration. With two parts, the member's counts as soon as the team's is connected. */
export function IntegrationStatus({ integration, disconnectedTitle }: Props) {
  const [first, own] = integration.states;
  if (own && !first.connected) {
    const { title, color } = lookOf(first);
    return <StatusChip label={`Team ${title}`} color={color} hasDot={false} />;
  }
  const state = own ?? first;
  const { title, color } = lookOf(state);
  return (
    <Box component="span" sx={{ display: 'inline-flex', alignItems: 'center', gap: 0.5 }}>
      <StatusChip
        label={state.status === 'disconnected' ? (disconnectedTitle ?? title) : title}
        color={color}
      />
      {own && <TeamBadge />}
    </Box>
  );
}

const TEAM_NOTE = 'This is a two part integration. The team integration is currently connected.';

/** Mark for an integration of which only the team's part is connected. */
export const TeamBadge = () => (
  <Tooltip title={TEAM_NOTE} placement="top">
    <Box
      component="span"
      sx={{
        display: 'grid',
        placeItems: 'center',
        width: 20,
        height: 20,
        borderRadius: '50%',
        bgcolor: 'greenBase.30',
        color: '#fff',
        // Above the link that covers the row, so that it shows its tooltip.
        position: 'relative',
        zIndex: 1,
      }}
    >
      <AppIcon icon="material-symbols:group-outline" fontSize="xxsmall" aria-label={TEAM_NOTE} />
    </Box>
  </Tooltip>
);
