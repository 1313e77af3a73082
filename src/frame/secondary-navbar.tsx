import { Button, Stack } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useEffect, useMemo } from 'react';
import { useLocation, useNavigate, useSearchParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { currentRoute } from '../core/desktop-form.ts';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import type { Team } from '../core/records.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { useCallerId } from '../telephony/caller-ids.ts';
import { useCreateConferenceCall } from '../telephony/conference-calls.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { ConferenceMenu } from './conference-menu.tsx';
import { getNavItems } from './nav-items.ts';
import { NavSection } from './nav-section.tsx';
import { usePrefetchTeamSettings } from './prefetch-team-settings.ts';
import { TeamSelector } from './team-selector.tsx';

/** Address of the start steps with what an outside link passed on. */
function getStartMeetingAddress(query: URLSearchParams): string {
  const description = query.get('description');
  const joinUrl = query.get('joinUrl');
  return [
    `${appRoutes.startMeeting}?`,
    description && `description=${encodeURIComponent(description)}`,
    joinUrl && `&joinUrl=${encodeURIComponent(joinUrl)}`,
  ]
    .filter(Boolean)
    .join('');
}

function ConferenceAction({ disabled }: { disabled: boolean }) {
  const navigate = useNavigate();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const { data: callerId } = useCallerId(teamId);
  const { mutate, isPending } = useCreateConferenceCall();
  const ownNumbers = callerId?.phoneNumbers.filter(({ type }) => type === 'callerId') ?? [];
  if (ownNumbers.length === 0 || !teamId) return null;

  const start = (phoneNumberId: string) =>
    mutate(
      { teamId, phoneNumberId },
      { onSuccess: (meeting) => navigate(appRoutes.meeting(meeting.teamId, meeting.$id)) },
    );
  return (
    <ReadOnlyTooltip readOnly={disabled}>
      <ConferenceMenu isLoading={isPending} phoneNumbers={ownNumbers} onStart={start} disabled={disabled} />
    </ReadOnlyTooltip>
  );
}

function StartMeetingAction({ disabled, address }: { disabled: boolean; address: string }) {
  const navigate = useNavigate();
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('md'));
  // A second press must not leave a second start behind, from which Back would begin another meeting.
  const start = () => navigate(address, { replace: currentRoute().startsWith(appRoutes.startMeeting) });
  const button = { size: 'small', disabled, onClick: start } as const;
  return (
    <ReadOnlyTooltip readOnly={disabled}>
      {isWide ? (
        <Button {...button} variant="contained">
          Start A Meeting
        </Button>
      ) : (
        <Button {...button} variant="outlined-icon" aria-label="Start A Meeting">
          <AppIcon icon="ph:plus-bold" />
        </Button>
      )}
    </ReadOnlyTooltip>
  );
}

export function SecondaryNavbar({ teams }: { teams: Team[] }) {
  const { pathname } = useLocation();
  const [query] = useSearchParams();
  const navigate = useNavigate();
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const teamId = useTeamStore(({ selectedTeam }) => selectedTeam?.$id);
  const prefetch = usePrefetchTeamSettings();
  const readOnly = !hasScope('meetings.edit');

  const startAddress = getStartMeetingAddress(query);
  const isDeepLink = !startAddress.endsWith('?');
  useEffect(() => {
    // Replaces the link's own address, from which Back would only lead here again.
    if (isDeepLink) navigate(startAddress, { replace: true });
  }, [isDeepLink, startAddress, navigate]);

  const items = useMemo(
    () => (teamId ? getNavItems(teamId, () => account && prefetch(teamId, account.$id)) : []),
    [teamId, account, prefetch],
  );

  return (
    <Stack
      direction="row"
      sx={{
        minHeight: 48,
        alignItems: 'center',
        columnGap: { xs: 0.5, sm: 2 },
        // Only the team's name gives way, and on the smallest phones the buttons.
        '& > :not(:first-of-type)': { flexShrink: 0 },
        '@media (max-width: 389.95px)': { flexWrap: 'wrap' },
      }}
    >
      {teams.length > 0 && <TeamSelector teams={teams} />}
      <NavSection navConfig={items} />
      {pathname === appRoutes.dashboard && (
        <Stack direction="row" spacing={{ xs: 0.5, sm: 1 }} sx={{ marginLeft: 'auto', py: 0.5 }}>
          <ConferenceAction disabled={readOnly} />
          <StartMeetingAction disabled={readOnly} address={startAddress} />
        </Stack>
      )}
    </Stack>
  );
}
