import { Skeleton, Tab, Tabs } from '@mui/material';
import type { KeyboardEvent } from 'react';
import { generatePath, Link, useLocation } from 'react-router';
import { appPaths } from '../core/app-paths.ts';
import { toRoutePath } from '../core/app-routes.ts';
import { usePermissions } from '../core/permissions.tsx';
import { getLocalStorage } from '../ui/local-storage.ts';
import { mayOpen, SETTINGS_TABS, type SettingsTab } from './settings-tabs.ts';

/** Ids that link a tab and its panel for screen readers. */
export function settingsTabIds(tab: SettingsTab) {
  const index = SETTINGS_TABS.indexOf(tab);
  return { tab: `team-settings-tab-${index}`, panel: `team-settings-tabpanel-${index}` };
}

export function settingsTabAddress({ name }: SettingsTab, teamId: string): string {
  return generatePath(toRoutePath(appPaths.settings[name]), { teamId });
}

const isListed = ({ flag }: SettingsTab) => !flag || getLocalStorage<unknown>(flag) === true;

/** Opens a tab with "Space", as tabs must; a link alone only opens with "Enter". */
function pressWithSpace(event: KeyboardEvent<HTMLElement>) {
  if (event.key !== ' ') return;
  event.preventDefault();
  event.currentTarget.click();
}

interface Props {
  teamId: string;
  selected: SettingsTab;
  onChoose?: () => void;
}

/**
 * The tabs that the member may see. A tab that belongs to another one is mostly listed only while it is open.
 */
export function TabsSection({ teamId, selected, onChoose }: Props) {
  const { hasScope, isLoading } = usePermissions();
  const { state, pathname } = useLocation();

  const labelOf = ({ label, labelState }: SettingsTab): string =>
    (labelState && typeof state?.[labelState] === 'string' && state[labelState]) || label;

  /** Whether a tab below another one is listed: while it is open, or when the other, which leads to it, is closed. */
  const isChildListed = (child: SettingsTab, parent: SettingsTab) =>
    child === selected || (child.scope !== undefined && !child.labelState && !mayOpen(parent, hasScope));

  const renderTab = (tab: SettingsTab) => {
    if (isLoading && tab.hasPlaceholder) {
      return <Tab key={tab.name} value={-1} disabled label={<Skeleton width={90} />} />;
    }
    if (!mayOpen(tab, hasScope)) return null;
    const ids = settingsTabIds(tab);
    const isSelected = tab === selected;
    return (
      <Tab
        key={tab.name}
        value={tab}
        // Links, because pages with unsaved text only guard against those.
        component={Link}
        to={isSelected ? pathname : settingsTabAddress(tab, teamId)}
        state={isSelected ? state : undefined}
        onClick={onChoose}
        onKeyDown={pressWithSpace}
        label={labelOf(tab)}
        id={ids.tab}
        aria-controls={ids.panel}
        sx={{
          justifyContent: 'flex-start',
          textAlign: 'left',
          maxWidth: 'none',
          ...(tab.parent && { pl: 4 }),
          // Names typed by members keep their capitals.
          ...(tab.labelState && { display: 'block', textTransform: 'none', overflowWrap: 'anywhere' }),
          ...(selected.parent === tab.name && { color: 'text.primary', fontWeight: 700 }),
        }}
      />
    );
  };

  return (
    <Tabs
      orientation="vertical"
      variant="scrollable"
      value={mayOpen(selected, hasScope) && isListed(selected) && selected}
      aria-label="team-settings-tabs"
      sx={{ height: '100%' }}
    >
      {SETTINGS_TABS.filter((tab) => !tab.parent && isListed(tab)).flatMap((tab) => [
        renderTab(tab),
        ...SETTINGS_TABS.filter((child) => child.parent === tab.name && isChildListed(child, tab)).map(
          renderTab,
        ),
      ])}
    </Tabs>
  );
}
