import { Stack, Tooltip, Typography } from '@mui/material';
import type { ReactElement } from 'react';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { useContactSearch } from '../integrations/contacts.ts';
import { MeetingTypeMenu } from '../meeting-types/meeting-type-selector.tsx';
import { useLinkContact, useNoteLinkSearch } from '../meetings/linked-record.ts';
import { type MeetingDetails, type NoteLink, useMeetingAutojoin } from '../meetings/meeting-details.ts';
import { useMeetingRights } from '../meetings/meeting-rights.ts';
import { useMeetingTypeChoice } from '../meetings/meeting-type-choice.ts';
import { getPrivacyContent } from '../meetings/privacy-content.ts';
import { useSetPrivacy } from '../meetings/setting-meeting-private-dialog.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { type MenuOption, SearchableMenu } from '../ui/menus/searchable-menu.tsx';
import { SavingSwitch } from '../ui/saving-switch.tsx';
import type { EventStatus } from './event-status.ts';

interface Props {
  details: MeetingDetails;
  status: EventStatus;
}

/** Settings of a meeting that the calendar offers. Every control shows what the service has stored. */
export function MeetingSettings({ details, status }: Props) {
  const { meeting } = details;
  const readOnly = !useMeetingRights(meeting.accountId).edit;
  const linkContact = useLinkContact();
  const row = { details, readOnly };
  return (
    <Stack sx={{ gap: 1.5 }}>
      {meeting.meetingUrl && status === 'future' && <AutoJoinRow {...row} />}
      <PrivacyRow details={details} />
      <MeetingTypeRow {...row} />
      <RecordRow {...row} linkContact={linkContact} />
      {details.noteLinks.map((noteLink) => (
        <NoteLinkRow key={noteLink.id} {...row} noteLink={noteLink} linkContact={linkContact} />
      ))}
    </Stack>
  );
}

interface RowProps {
  label: string;
  hint?: string;
  /** Whether the member's role leaves the control disabled. */
  readOnly?: boolean;
  children: ReactElement;
}

function Row({ label, hint, readOnly = false, children }: RowProps) {
  return (
    <Stack
      direction="row"
      sx={{
        alignItems: 'center',
        justifyContent: 'space-between',
        gap: 2,
        minHeight: 38,
        '& > :last-child': { maxWidth: '60%' },
        // A disabled control lies in the element that explains it, and keeps its width there.
        '& > span:has(> button)': { flexGrow: 1 },
      }}
    >
      <Typography variant="body2" sx={{ display: 'flex', alignItems: 'center', gap: 0.5 }}>
        {label}
        {hint && (
          <Tooltip title={hint}>
            <span>
              <AppIcon icon="mdi:information-outline" fontSize="small" aria-label={hint} />
            </span>
          </Tooltip>
        )}
      </Typography>
      <ReadOnlyTooltip readOnly={readOnly}>{children}</ReadOnlyTooltip>
    </Stack>
  );
}

interface SettingProps {
  details: MeetingDetails;
  readOnly: boolean;
}

function AutoJoinRow({ details: { meeting }, readOnly }: SettingProps) {
  const { mutate, variables } = useMeetingAutojoin();
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  return (
    <Row label="Bot Auto Joins" readOnly={readOnly}>
      <SavingSwitch
        label="Bot Auto Joins"
        checked={meeting.tags.includes('autoJoin')}
        saving={variables?.autoJoinEnabled}
        disabled={readOnly}
        onChange={(autoJoinEnabled) => mutate({ ...ids, autoJoinEnabled })}
      />
    </Row>
  );
}

function PrivacyRow({ details: { meeting } }: Pick<Props, 'details'>) {
  const { changePrivacy: canToggle } = useMeetingRights(meeting.accountId);
  const { mutate, variables } = useSetPrivacy({ inTurn: 'privacy' });
  const change = (isPrivate: boolean) =>
    mutate({ teamId: meeting.teamId, meetingId: meeting.$id, private: isPrivate });
  return (
    <Row label="Make Meeting Private" hint={getPrivacyContent(meeting.private).tooltip}>
      <Tooltip
        title={canToggle ? '' : "Your role doesn't allow changes to this setting. Contact your admin."}
      >
        <span>
          <SavingSwitch
            label="Make Meeting Private"
            checked={meeting.private}
            saving={variables?.private}
            disabled={!canToggle}
            onChange={change}
          />
        </span>
      </Tooltip>
    </Row>
  );
}

function MeetingTypeRow({ details: { meeting }, readOnly }: SettingProps) {
  const { selector } = useMeetingTypeChoice(meeting.teamId, meeting);
  return (
    <Row label="Meeting Type" readOnly={readOnly}>
      <MeetingTypeMenu {...selector} isDisabled={readOnly} />
    </Row>
  );
}

interface LinkProps extends SettingProps {
  /** Shared by all links, since they are stored together. */
  linkContact: ReturnType<typeof useLinkContact>;
}

function RecordRow({ details: { meeting, contact, noteLinks }, readOnly, linkContact }: LinkProps) {
  const search = useContactSearch(meeting.teamId);
  const change = (option: MenuOption | null) => {
    if (option && option.id === contact?.id) return;
    linkContact.mutate({
      teamId: meeting.teamId,
      meetingId: meeting.$id,
      contactId: option?.id ?? null,
      noteLinks: option ? noteLinks : [],
    });
  };
  return (
    <Row label="Record Name" readOnly={readOnly}>
      <SearchableMenu
        label="Record Name"
        placeholder="Search for a contact"
        value={contact}
        loadOptions={search}
        formatFailure={formatErrorMessage}
        onChange={change}
        saving={linkContact.isPending}
        disabled={readOnly}
      />
    </Row>
  );
}

function NoteLinkRow({ details, readOnly, noteLink, linkContact }: LinkProps & { noteLink: NoteLink }) {
  const { meeting } = details;
  const { id, label, value, displayValue, options } = noteLink;
  const search = useNoteLinkSearch(meeting, id);
  const change = (option: MenuOption | null) =>
    linkContact.mutate({
      teamId: meeting.teamId,
      meetingId: meeting.$id,
      externalContactId: meeting.externalContactId,
      noteLink: { id, value: option?.id },
    });
  return (
    <Row label={label} readOnly={readOnly}>
      <SearchableMenu
        label={label}
        placeholder={label}
        value={value ? { id: value, name: displayValue ?? 'unknown' } : null}
        options={options?.map((option) => ({ id: option.value, name: option.label }))}
        loadOptions={options ? undefined : search}
        formatFailure={formatErrorMessage}
        onChange={change}
        saving={linkContact.isPending}
        disabled={readOnly}
      />
    </Row>
  );
}
