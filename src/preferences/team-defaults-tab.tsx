/*
 * Shows a team's default for each preference and lets it be changed, with one query for all rows
 * and a separate mutation hook in each row. The tab loads the settings list and passes it down. A
 * row looks up its own entry, combines it with the user's permissions and feeds both the value
 * control and the scope buttons. Value and scope go out as separate changes through the same
 * mutate function, and setAppSettings fills in the half that a change leaves out.
 */
import { Stack, ToggleButton, ToggleButtonGroup, Tooltip } from '@mui/material';
import { useParams } from 'react-router';
import { PERMISSION_TOOLTIP, ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { ContentPanel } from '../ui/content-panel.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PanelHead } from '../ui/panel-head.tsx';
import { SettingsSection } from '../ui/settings-section.tsx';
import type { PreferenceScope } from './member-preferences.ts';
import { PreferenceRow } from './preference-row.tsx';
import {
  definitionOf,
  PREFERENCE_SECTIONS,
  PREFERENCES,
  type PreferenceName,
  type PreferenceSection,
  preferencesIn,
  toTeamValue,
} from './preference-table.ts';
import { findAppSetting, type TeamAppSetting, useAppSettings, useSetAppSettings } from './team-defaults.ts';

/**
 * Sections appear in the order of the table's keys. The cast is needed because Object.keys is
 * typed as string[].
 */
const SECTIONS = Object.keys(PREFERENCE_SECTIONS) as PreferenceSection[];

/**
 * The settings tab with the team's values, which apply to members who have chosen nothing or to everybody.
 */
export function TeamDefaults() {
  const { teamId = '' } = useParams();
  // isLoadingError is true only if the first load fails. When a later refetch fails, the rows stay
  // on screen with the data already loaded.
  const { data: settings, isLoadingError, refetch } = useAppSettings(teamId);
  return (
    <>
      <PanelHead isUnderlined title="Team Defaults" />
      {isLoadingError ? (
        <NotLoaded message="The team defaults couldn't be loaded." onRetry={refetch} />
      ) : (
        <Stack sx={{ gap: 4 }}>
          <ContentPanel color="error" sx={{ display: 'flex', gap: 1.5 }}>
            <AppIcon icon="mdi:alert-circle-outline" sx={{ color: 'error.main' }} />
            You are setting defaults for your entire team. Members who haven't set their own preference will
            use these values.
          </ContentPanel>
          {SECTIONS.map((section) => (
            <SettingsSection key={section} {...PREFERENCE_SECTIONS[section]}>
              {preferencesIn(section).map((name) => (
                <TeamDefaultRow key={name} teamId={teamId} name={name} settings={settings} />
              ))}
            </SettingsSection>
          ))}
        </Stack>
      )}
    </>
  );
}

interface RowProps {
  teamId: string;
  name: PreferenceName;
  /** The team's settings; undefined while loading. */
  settings: TeamAppSetting[] | undefined;
}

function TeamDefaultRow({ teamId, name, settings }: RowProps) {
  const { hasScope, isLoading } = usePermissions();
  const { mutate, variables } = useSetAppSettings(name);
  // Undefined while the list loads, but also when the loaded list has no entry for this name. Only
  // the first case puts the row in its loading state; in the second it can be edited and its scope
  // shows as 'member-overridable'.
  const setting = findAppSetting(settings, name);
  // While permissions load, the row is disabled but not read-only, so the refusal isn't shown to
  // somebody who may turn out to have the permission.
  const isReadOnly = !isLoading && !hasScope('settings:team.edit');
  const isDisabled = isLoading || isReadOnly;
  // A scope found in the hook's variables wins over the loaded one. With 'member-overridable'
  // loaded and { scope: 'team-locked' } in variables, the buttons show 'team-locked' without
  // waiting for the list. A value change has no scope key, so the loaded scope is shown then.
  const sent = variables && 'scope' in variables.to ? variables.to.scope : undefined;
  return (
    <PreferenceRow
      name={name}
      value={toTeamValue(definitionOf(name), setting?.effectiveValue)}
      onChange={(to) => mutate({ teamId, name, to })}
      disabled={isDisabled}
      refusal={isReadOnly ? PERMISSION_TOOLTIP : undefined}
      canClear={PREFERENCES[name].absent !== null}
      isLoading={!settings}
      aside={
        <ReadOnlyTooltip readOnly={isReadOnly}>
          <TeamAndMembersButton
            label={PREFERENCES[name].title}
            value={sent ?? setting?.scope ?? 'member-overridable'}
            onChange={(scope) => mutate({ teamId, name, to: { scope } })}
            disabled={isDisabled || !settings}
          />
        </ReadOnlyTooltip>
      }
    />
  );
}

/**
 * The buttons stand in this order. Without "as const", scope would widen to string and no longer
 * fit onChange.
 */
const SCOPES = [
  {
    scope: 'member-overridable',
    name: 'Per Member',
    help: 'Each member can change this value in their own settings.',
  },
  {
    scope: 'team-locked',
    name: 'Team Wide',
    help: 'Applies to everyone in your team. Members cannot change this setting.',
  },
] as const;

interface ScopeProps {
  label: string;
  value: PreferenceScope;
  /**
   * Called from each button's own click with that button's scope, not from the group's onChange,
   * so it needs no handling for an empty selection.
   */
  onChange: (scope: PreferenceScope) => void;
  disabled: boolean;
}

/** Choice of whether a value applies to everybody. Phones have no room for it. */
const TeamAndMembersButton = ({ label, value, onChange, disabled }: ScopeProps) => (
  <ToggleButtonGroup
    size="small"
    color="primary"
    value={value}
    disabled={disabled}
    aria-label={`${label}: for whom`}
    sx={{
      '@media (max-width: 649.95px)': { display: 'none' },
      '& .MuiToggleButton-root': {
        width: '6.5rem',
        py: 0.5,
        // Same border as the menus beside it.
        borderColor: 'greyBase.80',
        textTransform: 'none',
        whiteSpace: 'nowrap',
      },
    }}
  >
    {SCOPES.map(({ scope, name, help }) => (
      <Tooltip key={scope} title={disabled ? '' : help} describeChild disableInteractive>
        <ToggleButton value={scope} onClick={() => onChange(scope)}>
          {name}
        </ToggleButton>
      </Tooltip>
    ))}
  </ToggleButtonGroup>
);
