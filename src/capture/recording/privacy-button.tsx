import { Button, Tooltip } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import type { Meeting } from '../../meetings/meeting.ts';
import { useMeetingRights } from '../../meetings/meeting-rights.ts';
import { getPrivacyContent } from '../../meetings/privacy-content.ts';
import {
  SettingMeetingPrivateDialog,
  usePrivacyChange,
} from '../../meetings/setting-meeting-private-dialog.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';

/** Explanations before a live meeting is changed. Nothing of it is in the ATS yet. */
const TO_TEAM =
  "Changing this meeting's privacy setting allows your teammates to view the full meeting. We will update the notes generated to your ATS.";
const TO_PRIVATE =
  "Making this meeting private means only you can see this meeting. Others on your team won't be able to see it, and we will not sync anything to the ATS.";

/** Button that shows who can see the meeting. Its owner can change that here. */
export function PrivacyButton({ meeting }: { meeting: Meeting }) {
  const { changePrivacy: isAllowed } = useMeetingRights(meeting.accountId);
  const [isOpen, setIsOpen] = useState(false);
  const close = () => setIsOpen(false);
  const change = usePrivacyChange(isOpen);
  const { tooltip, buttonLabel, icon } = getPrivacyContent(meeting.private);
  // The text would push the header into a second line in a small window.
  const isCompact = useMediaQuery('(min-width: 920px) and (max-width: 1279.95px)', { noSsr: true });

  return (
    <>
      <Tooltip
        title={isAllowed ? tooltip : "Your role doesn't allow changes to this setting. Contact your admin."}
      >
        <span>
          <Button
            variant={isCompact ? 'outlined-icon' : 'outlined'}
            color="grey"
            size="small"
            disabled={!isAllowed}
            aria-label={buttonLabel}
            startIcon={<AppIcon icon={icon} fontSize="small" />}
            onClick={() => setIsOpen(true)}
          >
            {!isCompact && buttonLabel}
          </Button>
        </span>
      </Tooltip>
      {isOpen && (
        <SettingMeetingPrivateDialog
          {...{ meeting, change }}
          dialogContent={meeting.private ? TO_TEAM : TO_PRIVATE}
          onClose={close}
        />
      )}
    </>
  );
}
