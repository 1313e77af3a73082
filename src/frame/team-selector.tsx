import { Box, MenuItem, Select } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { useState } from 'react';
import { useLocation, useNavigate } from 'react-router';
import { appRoutes } from '../core/app-routes.ts';
import type { Team } from '../core/records.ts';
import { useTeamStore } from '../core/selected-team.ts';
import { findTeamById } from '../core/teams.tsx';
import { useDashboardStore } from '../dashboard/dashboard-store.ts';
import { DiscardQuestion } from '../ui/discard-question.tsx';
import { lazyPart } from '../ui/lazy-part.tsx';
import { OverflowSpan } from '../ui/overflow-span.tsx';
import { useIsTextHeld } from '../ui/typed-text/held-text.ts';

const SwitchTeamsDialog = lazyPart(
  async () => (await import('./switch-teams-dialog.tsx')).SwitchTeamsDialog,
  'The question',
);

function getPageAfterSwitch(pathname: string, teamId: string): string {
  if (pathname.includes('analytics')) return appRoutes.analytics(teamId);
  if (pathname.includes('settings')) return appRoutes.settings.general(teamId);
  return appRoutes.dashboard;
}

/** Style of the selected team's name. Two lines in a narrow window help to tell teams of one company apart. */
const SELECTED_NAME: SxProps<Theme> = {
  display: '-webkit-box',
  WebkitBoxOrient: 'vertical',
  WebkitLineClamp: { xs: 2, md: 1 },
  overflow: 'hidden',
  whiteSpace: 'normal',
  overflowWrap: 'anywhere',
  fontSize: { xs: 11, md: 14 },
  lineHeight: 1.2,
};

/** Menu of the member's teams. Elsewhere than on the start page, or with unsaved words there, it asks before it switches. */
export function TeamSelector({ teams }: { teams: Team[] }) {
  const { selectedTeam, setSelectedTeam } = useTeamStore();
  const { pathname } = useLocation();
  const navigate = useNavigate();
  const [chosenId, setChosenId] = useState<string>();
  const isTextHeld = useIsTextHeld();

  const select = (teamId: string) => {
    const team = findTeamById(teamId, teams);
    if (!team) return;
    setSelectedTeam(team);
    useDashboardStore.getState().reset();
    // Even from the start page to itself: another page of the former team may still be loading.
    navigate(getPageAfterSwitch(pathname, teamId), { replace: pathname === appRoutes.dashboard });
  };
  const choose = (teamId: string) => {
    if (teamId === selectedTeam?.$id) return;
    if (pathname === appRoutes.dashboard && !isTextHeld) select(teamId);
    else setChosenId(teamId);
  };
  const close = () => setChosenId(undefined);
  const switchTo = (teamId: string) => {
    select(teamId);
    close();
  };

  return (
    <>
      <Select
        value={findTeamById(selectedTeam?.$id, teams)?.$id ?? ''}
        onChange={({ target }) => choose(target.value)}
        displayEmpty
        inputProps={{ 'aria-label': 'Team' }}
        renderValue={(teamId) => (
          <Box component="span" sx={SELECTED_NAME}>
            {findTeamById(teamId, teams)?.name}
          </Box>
        )}
        sx={{
          height: 32,
          width: { xs: 108, sm: 'auto' },
          maxWidth: 220,
          '& .MuiSelect-select.MuiSelect-select': {
            display: 'flex',
            alignItems: 'center',
            py: 0,
            pl: { xs: 1, sm: 2 },
          },
        }}
      >
        {teams.map((team) => (
          <MenuItem key={team.$id} value={team.$id}>
            <OverflowSpan>{team.name}</OverflowSpan>
          </MenuItem>
        ))}
      </Select>
      {chosenId && isTextHeld && <DiscardQuestion onKeep={close} onDiscard={() => switchTo(chosenId)} />}
      {chosenId && !isTextHeld && (
        <SwitchTeamsDialog handleClose={close} handleTeamChange={() => switchTo(chosenId)} />
      )}
    </>
  );
}
