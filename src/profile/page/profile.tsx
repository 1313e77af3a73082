import { Stack } from '@mui/material';
import { useAccountContext } from '../../core/account.tsx';
import { Page } from '../../core/page.tsx';
import { SettingsSection } from '../../ui/settings-section.tsx';
import { useEmailVerificationLink } from '../email-verification.ts';
import { AccountDeletion } from './account-deletion.tsx';
import { CallPreferences } from './call-preferences.tsx';
import { PersonalInfo } from './personal-info.tsx';
import { PrivacyAndSecurity } from './privacy-and-security.tsx';
import { ProfileHeader } from './profile-header.tsx';

/**
 * The page of the member's own settings, which apply in every team. Links in verification e-mails lead here.
 */
export function Profile() {
  const { account } = useAccountContext();
  useEmailVerificationLink();
  if (!account) return null;
  return (
    <Page title="Profile">
      <ProfileHeader account={account} />
      <Stack sx={{ gap: 3, maxWidth: 724, mx: 'auto', mt: 4, mb: 4 }}>
        <SettingsSection title="Personal Information" description="Update your personal information">
          <PersonalInfo account={account} />
        </SettingsSection>
        <SettingsSection title="Call Preferences" description="Set preferences for how calls and bots behave">
          <CallPreferences />
        </SettingsSection>
        <SettingsSection title="Privacy & Security" description="Change password, delete sessions, and more">
          <PrivacyAndSecurity account={account} />
        </SettingsSection>
        <SettingsSection title="Account Deletion">
          <AccountDeletion />
        </SettingsSection>
      </Stack>
    </Page>
  );
}
