import { Box, Drawer, IconButton, Stack, Typography } from '@mui/material';
import { Suspense, useState } from 'react';
import { ErrorBoundary } from 'react-error-boundary';
import { Navigate, useParams } from 'react-router';
import { ErrorFallback } from '../core/error-fallback.tsx';
import { NoPermissionFallback } from '../core/no-permission-fallback.tsx';
import { Page } from '../core/page.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { useTeamStore } from '../core/selected-team.ts';
import { findTeamById, useTeamsContext } from '../core/teams.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { HIDDEN_FROM_SIGHT } from '../ui/hidden-from-sight.ts';
import { Loading } from '../ui/loading.tsx';
import { BELOW_NAVIGATION } from '../ui/panel-head.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { settingsTabAddress, settingsTabIds, TabsSection } from './settings-tab-list.tsx';
import {
  firstOpenTab,
  mayOpen,
  SETTINGS_TABS,
  type SettingsTab,
  type SettingsTabName,
} from './settings-tabs.ts';

/** The page of the team's settings, with one address for each tab; "start" leads to the first. */
export function TeamSettings({ tabName }: { tabName: SettingsTabName | 'start' }) {
  const tab = SETTINGS_TABS.find(({ name }) => name === tabName) ?? SETTINGS_TABS[0]!;
  const { teamId } = useParams();
  const { teams } = useTeamsContext();
  const team = findTeamById(teamId, teams);
  // Permissions are those in the selected team, which follows the address a moment later.
  const isSelected = useTeamStore(({ selectedTeam }) => selectedTeam?.$id) === team?.$id;
  return (
    <Page title="Team Settings">
      {!team && <NoTeam />}
      {team && isSelected && <TabControl key={team.$id} selected={tab} teamId={team.$id} />}
    </Page>
  );
}

function NoTeam() {
  return (
    <Stack spacing={2} sx={{ p: 3 }}>
      <Typography variant="h1">Settings</Typography>
      <Typography>No data available, please try again later.</Typography>
    </Stack>
  );
}

function TabControl({ selected, teamId }: { selected: SettingsTab; teamId: string }) {
  const { hasScope, isLoading } = usePermissions();
  const isWide = useResponsive('up', 'md');
  const list = { teamId, selected };

  if (!isLoading && selected.name === 'general' && !mayOpen(selected, hasScope)) {
    return <Navigate to={settingsTabAddress(firstOpenTab(hasScope), teamId)} replace />;
  }
  return (
    <Box
      sx={{
        display: 'flex',
        flexDirection: { xs: 'column', md: 'row' },
        alignItems: 'flex-start',
        gap: { md: 2, lg: 3 },
        px: { xs: 1, sm: 2 },
      }}
    >
      {isWide ? (
        <Box
          component="nav"
          sx={{
            displayPrint: 'none',
            flex: 'none',
            width: { md: 196, lg: 252 },
            position: 'sticky',
            top: BELOW_NAVIGATION,
            maxHeight: `calc(100dvh - ${BELOW_NAVIGATION}px)`,
            overflowY: 'auto',
            py: 2,
          }}
        >
          <TabsSection {...list} />
        </Box>
      ) : (
        <TabDrawer {...list} />
      )}
      <Box component="h1" sx={HIDDEN_FROM_SIGHT}>
        Team Settings
      </Box>
      <TabPanel selected={selected} />
    </Box>
  );
}

function TabPanel({ selected }: { selected: SettingsTab }) {
  const { hasScope, isLoading } = usePermissions();
  const ids = settingsTabIds(selected);
  const { panel: Content, label } = selected;
  const isOpen = mayOpen(selected, hasScope);
  return (
    <Box
      role="tabpanel"
      id={ids.panel}
      aria-labelledby={ids.tab}
      aria-label={label}
      sx={{ flex: 1, width: '100%', minWidth: 0, minHeight: 480, py: { xs: 1, md: 2 } }}
    >
      <Suspense fallback={<PanelLoading />}>
        <ErrorBoundary FallbackComponent={ErrorFallback} resetKeys={[selected]}>
          {isOpen && <Content />}
        </ErrorBoundary>
        {!isOpen && (isLoading ? <PanelLoading /> : <NoPermissionFallback />)}
      </Suspense>
    </Box>
  );
}

const PanelLoading = () => <Loading sx={{ minHeight: 320 }} />;

/** The tab list as a drawer, for narrow windows. */
function TabDrawer(list: { teamId: string; selected: SettingsTab }) {
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  return (
    <>
      <IconButton aria-label="open tabs" onClick={() => setIsOpen(true)} sx={{ mt: 1 }}>
        <AppIcon icon="mdi:menu" />
      </IconButton>
      <Drawer
        open={isOpen}
        onClose={close}
        slotProps={{
          backdrop: { invisible: true },
          paper: { sx: { width: 300, '@media (max-width: 359.95px)': { width: '100%' } } },
        }}
      >
        <IconButton aria-label="close tabs" onClick={close} sx={{ alignSelf: 'flex-end', m: 1 }}>
          <AppIcon icon="mdi:close" />
        </IconButton>
        <TabsSection {...list} onChoose={close} />
      </Drawer>
    </>
  );
}
