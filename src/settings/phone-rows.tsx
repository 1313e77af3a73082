import { knowldgeHubUrls } from '../core/help-center.ts';
import { LogoMark } from '../core/logo.tsx';
import { CallerIdSettings } from '../telephony/caller-id-settings.tsx';
import { ContactCardButton, DialInNumbers } from '../telephony/direct-calling.tsx';
import { VoicemailSettings } from '../telephony/voicemail-settings.tsx';
import { SettingsRow } from '../ui/settings-row.tsx';

/** Settings for the member's phone numbers, dial-in numbers and voicemail greeting. */
export const PhoneRows = ({ teamId }: { teamId: string }) => (
  <>
    <SettingsRow
      icon="mdi:pound"
      title="Caller ID"
      help={{
        message:
          'A Caller ID is required to make calls with Noterra. Any of these phone number can be selected before a call and whichever is selected will appear as the origin phone number to the participant.',
        onNext: knowldgeHubUrls.callerId,
      }}
    >
      <CallerIdSettings teamId={teamId} />
    </SettingsRow>
    <SettingsRow
      icon={<LogoMark size={20} />}
      title="Direct Calling"
      help={{
        message:
          'Direct calling allows you interact with Noterra directly from any phone line. You can call participants, join scheduled calls or create a conference call.',
        onNext: knowldgeHubUrls.directCalling,
      }}
      description={<DialInNumbers teamId={teamId} />}
      control={<ContactCardButton teamId={teamId} />}
    />
    <SettingsRow
      icon="mdi:voicemail"
      title="Voicemail Greeting"
      description="Record or upload voicemail to play for unanswered calls to your Noterra number."
    >
      <VoicemailSettings teamId={teamId} />
    </SettingsRow>
  </>
);
