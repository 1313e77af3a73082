import { Button } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { settings } from '../core/settings.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { SettingsRow } from '../ui/settings-row.tsx';
import { CoverPhotoDialog } from './cover-photo-dialog.tsx';

/** Settings for the name and picture that the member's bot shows in meetings. */
export function BotRows({ teamId }: { teamId: string }) {
  const { account } = useAccountContext();
  const { hasScope, isLoading, isOwner } = usePermissions();
  const [scope, setScope] = useState<'account' | 'team'>();
  const mayEdit = hasScope('settings:member.edit');
  return (
    <>
      <SettingsRow
        icon="fluent:bot-24-regular"
        title="Bot Name"
        help={{
          message: `The bot name is what will be displayed when the Noterra bot joins Zoom, Google Meets or Microsoft Team calls. If you would like this name to be changed please reach out to ${settings.supportEmail}.`,
        }}
        description={
          <>
            {account?.name}
            <AppIcon icon="mdi:circle-small" style={{ verticalAlign: 'middle' }} />
            @Duzorodud
          </>
        }
      />
      <SettingsRow
        icon="mdi:image-outline"
        title="Cover Photo"
        help={{
          message:
            'Your cover photo is what will be displayed as the image for the Noterra bot that joins your Zoom, Google Meets or Microsoft Teams calls. This is fully customizable and can be branded however you like.',
        }}
        description="Image that will be displayed as your bot's profile picture."
        control={
          <>
            {isOwner && (
              <Button size="small" disabled={!mayEdit} onClick={() => setScope('team')}>
                Team cover
              </Button>
            )}
            <ReadOnlyTooltip readOnly={!isLoading && !mayEdit}>
              <Button
                size="small"
                variant="outlined"
                color="grey"
                disabled={!mayEdit}
                onClick={() => setScope('account')}
              >
                Update
              </Button>
            </ReadOnlyTooltip>
          </>
        }
      />
      {scope && <CoverPhotoDialog teamId={teamId} scope={scope} onClose={() => setScope(undefined)} />}
    </>
  );
}
