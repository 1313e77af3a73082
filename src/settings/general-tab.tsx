import { Button, Stack } from '@mui/material';
import { type ReactNode, useState } from 'react';
import { Link, useParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { appRoutes } from '../core/app-routes.ts';
import { CanAccess, ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { findTeamById, useTeamsContext } from '../core/teams.tsx';
import { MemberPreferenceRow } from '../preferences/member-preference-row.tsx';
import {
  PREFERENCE_SECTIONS,
  type PreferenceSection,
  preferencesIn,
} from '../preferences/preference-table.ts';
import { PanelHead } from '../ui/panel-head.tsx';
import { SettingsRow } from '../ui/settings-row.tsx';
import { SettingsSection } from '../ui/settings-section.tsx';
import { BotRows } from './bot-rows.tsx';
import { DeleteTeamDialog } from './delete-team-dialog.tsx';
import { PhoneRows } from './phone-rows.tsx';
import { usePrefetchCoreTabsData } from './prefetch-core-tabs.ts';

/** The settings tab for the member's own work in the team. */
export function GeneralTab() {
  const { teamId = '' } = useParams();
  const { account } = useAccountContext();
  const { teams } = useTeamsContext();
  usePrefetchCoreTabsData(teamId, account?.$id);
  return (
    <>
      <PanelHead isUnderlined title="General">
        <CanAccess scope="settings:team.view">
          <Button
            component={Link}
            to={appRoutes.settings.teamDefaults(teamId)}
            size="small"
            variant="outlined"
          >
            Set Team Defaults
          </Button>
        </CanAccess>
      </PanelHead>
      <Stack sx={{ gap: 4 }}>
        <SettingsSection {...PREFERENCE_SECTIONS.general}>
          <SettingsRow
            icon="mdi:account-group-outline"
            title="Team Name"
            description={findTeamById(teamId, teams)?.name}
          />
          <MemberPreferenceRow teamId={teamId} name="callLanguageCodes" />
          <VocabularyRow teamId={teamId} />
          <MemberPreferenceRow teamId={teamId} name="shortMeetingDuration" />
        </SettingsSection>
        <Preferences section="voip" teamId={teamId}>
          <PhoneRows teamId={teamId} />
        </Preferences>
        <Preferences section="bot" teamId={teamId}>
          <BotRows teamId={teamId} />
        </Preferences>
        <Preferences section="consent" teamId={teamId} />
        <Preferences section="meetings" teamId={teamId} />
        <SettingsSection title="Privacy & Security">
          <DeleteTeamRow />
        </SettingsSection>
      </Stack>
    </>
  );
}

interface PreferencesProps {
  section: PreferenceSection;
  teamId: string;
  /** Rows before the preferences. */
  children?: ReactNode;
}

const Preferences = ({ section, teamId, children }: PreferencesProps) => (
  <SettingsSection {...PREFERENCE_SECTIONS[section]}>
    {children}
    {preferencesIn(section).map((name) => (
      <MemberPreferenceRow key={name} teamId={teamId} name={name} />
    ))}
  </SettingsSection>
);

/** Link to the vocabulary. Members who may not change it can still read it. */
const VocabularyRow = ({ teamId }: { teamId: string }) => (
  <SettingsRow
    icon="material-symbols:dictionary-outline"
    title="Vocabulary & Custom Spellings"
    description="Add words to ensure proper spelling of specific terms in your content."
    control={
      <Button
        component={Link}
        to={appRoutes.settings.customDictionary(teamId)}
        size="small"
        variant="outlined"
        color="grey"
      >
        Manage
      </Button>
    }
  />
);

function DeleteTeamRow() {
  const { hasScope, isLoading } = usePermissions();
  const mayEdit = hasScope('settings:member.edit');
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <SettingsRow
        icon="mdi:delete-forever-outline"
        title="Delete Team"
        description="If you don't need this team anymore, you can contact us to delete it. This action is permanent and cannot be undone."
        control={
          <ReadOnlyTooltip readOnly={!isLoading && !mayEdit}>
            <Button
              size="small"
              variant="outlined"
              color="error"
              disabled={!mayEdit}
              onClick={() => setIsOpen(true)}
            >
              Contact Support
            </Button>
          </ReadOnlyTooltip>
        }
      />
      {isOpen && <DeleteTeamDialog onClose={() => setIsOpen(false)} />}
    </>
  );
}
