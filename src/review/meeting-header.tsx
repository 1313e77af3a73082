import { Box, Button, type ButtonProps, Stack } from '@mui/material';
import { useState } from 'react';
import { desktopToBrowserUrl } from '../core/app-addresses.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import { DeleteMeetingDialog } from '../meetings/delete-meeting-dialog.tsx';
import { EditMeetingNameField } from '../meetings/edit-meeting-name-field.tsx';
import type { Meeting } from '../meetings/meeting.ts';
import { useUpdateMeetingName } from '../meetings/meeting-details.ts';
import { useMeetingRights } from '../meetings/meeting-rights.ts';
import { getPrivacyContent } from '../meetings/privacy-content.ts';
import {
  SettingMeetingPrivateDialog,
  usePrivacyChange,
} from '../meetings/setting-meeting-private-dialog.tsx';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { useCopyToClipboard } from '../ui/clipboard/clipboard.ts';
import { RestingTooltip } from '../ui/icon-button-tooltip.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { FeedbackButton } from './feedback-button.tsx';
import { HeaderOverflowMenu } from './header-overflow-menu.tsx';

const PRIVACY_FORBIDDEN = "Your role doesn't allow changes to this setting. Contact your admin.";

interface Props {
  meeting: Meeting;
  isMeetingProcessing?: boolean;
}

function useCopyLink() {
  const { showAlert } = useAlertContext();
  const [, copy] = useCopyToClipboard();
  return async () => {
    const { href } = window.location;
    const copied = await copy(isDesktopApp ? desktopToBrowserUrl(href) : href);
    if (copied) showAlert('Copied to clipboard', 'success');
    else showAlert('Failed to copy to clipboard', 'error');
  };
}

/** The meeting's name and the actions for the whole meeting. */
export function MeetingHeader({ meeting, isMeetingProcessing = false }: Props) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const { showAlert } = useAlertContext();
  const can = useMeetingRights(meeting.accountId);
  const isWide = useResponsive('up', 'sm');
  const [openDialog, setOpenDialog] = useState<'privacy' | 'delete'>();

  const actions = {
    canTogglePrivacy: can.changePrivacy,
    canDelete: can.delete,
    onPrivacy: () => setOpenDialog('privacy'),
    onDelete: () => setOpenDialog('delete'),
    onCopyLink: useCopyLink(),
  };
  const close = () => setOpenDialog(undefined);
  const privacyChange = usePrivacyChange(openDialog === 'privacy');

  return (
    <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1, mb: 2 }}>
      {/* The buttons go below a name for which they would leave too little room. */}
      <Box sx={{ flex: '1 1 400px', minWidth: 0 }}>
        <EditMeetingNameField
          meetingDescription={meeting.description}
          isDescriptionGenerated={meeting.isDescriptionGenerated}
          onRename={useUpdateMeetingName(ids)}
          onMissingName={() => showAlert('Meeting name is required', 'error')}
          disabled={!can.edit}
        />
      </Box>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        {(!isWide || !isMeetingProcessing) && <FeedbackButton meeting={meeting} />}
        {isWide ? (
          <WideActions {...actions} meeting={meeting} isMeetingProcessing={isMeetingProcessing} />
        ) : (
          <HeaderOverflowMenu {...actions} isMeetingPrivate={meeting.private} />
        )}
      </Stack>
      {openDialog === 'privacy' && (
        <SettingMeetingPrivateDialog
          meeting={meeting}
          change={privacyChange}
          dialogContent={getPrivacyContent(meeting.private).dialogContent}
          onClose={close}
        />
      )}
      {openDialog === 'delete' && <DeleteMeetingDialog meeting={meeting} onClose={close} />}
    </Stack>
  );
}

export interface HeaderActions {
  canTogglePrivacy: boolean;
  canDelete: boolean;
  onPrivacy: () => void;
  onDelete: () => void;
  onCopyLink: () => void;
}

function WideActions({ meeting, isMeetingProcessing, ...actions }: HeaderActions & Required<Props>) {
  const { tooltip, buttonLabel, icon } = getPrivacyContent(meeting.private);
  return (
    <>
      {!isMeetingProcessing && (
        <ButtonTooltip
          title={actions.canTogglePrivacy ? tooltip : PRIVACY_FORBIDDEN}
          variant="outlined"
          color="grey"
          disabled={!actions.canTogglePrivacy}
          startIcon={<AppIcon icon={icon} />}
          onClick={actions.onPrivacy}
          sx={{ height: 42, whiteSpace: 'nowrap' }}
        >
          {buttonLabel}
        </ButtonTooltip>
      )}
      <ButtonTooltip
        title="Copy the meeting link"
        aria-label="Copy the meeting link"
        variant="outlined-icon"
        color="grey"
        onClick={actions.onCopyLink}
      >
        <AppIcon icon="mdi:link" />
      </ButtonTooltip>
      {!isMeetingProcessing && actions.canDelete && (
        <ButtonTooltip
          title="Delete meeting"
          aria-label="Delete meeting"
          variant="outlined-icon"
          color="error"
          onClick={actions.onDelete}
        >
          <AppIcon icon="mdi:delete-outline" />
        </ButtonTooltip>
      )}
    </>
  );
}

const ButtonTooltip = ({ title, ...button }: ButtonProps & { title: string }) => (
  <RestingTooltip title={title}>
    <Button {...button} />
  </RestingTooltip>
);
