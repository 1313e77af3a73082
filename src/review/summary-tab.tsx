import { Avatar, Chip, Divider, Link, Paper, Stack, Tooltip, Typography } from '@mui/material';
import { useAccountContext } from '../core/account.tsx';
import { formatErrorMessage } from '../core/api/error-texts.ts';
import { PERMISSION_TOOLTIP } from '../core/permissions.tsx';
import { ContactRecordSelector } from '../integrations/contact-record-selector.tsx';
import { useContactSearch } from '../integrations/contacts.ts';
import { useLinkContact, useNoteLinkSearch } from '../meetings/linked-record.ts';
import type { Meeting } from '../meetings/meeting.ts';
import type { MeetingDetails, NoteLink } from '../meetings/meeting-details.ts';
import { getLongDateTime } from '../ui/dates.ts';
import { Explained } from '../ui/explained.tsx';
import { LabelledRow } from '../ui/labelled-row.tsx';
import { type MenuOption, SearchableMenu } from '../ui/menus/searchable-menu.tsx';
import { PhoneNumbers } from '../ui/phone-number.tsx';
import { toWebAddress } from '../ui/web-address.ts';
import { MeetingTypeRow } from './meeting-type-row.tsx';

interface Props {
  details: MeetingDetails;
  readOnly: boolean;
  /** Saves the drafts of the notes; false if that failed. */
  saveDrafts: () => Promise<boolean>;
}

/** The tab with the meeting's time, type and linked record. Every change is saved at once. */
export function SummaryTab({ details, readOnly, saveDrafts }: Props) {
  const { meeting, contact, noteLinks } = details;
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const link = useLinkContact();
  const search = useContactSearch(meeting.teamId);
  const recordAddress = toWebAddress(contact?.link);
  const linkRecord = (record: MenuOption | null) =>
    link.mutate({ ...ids, contactId: record?.id ?? null, noteLinks: [] });
  const setNoteLink = (id: string, value: string) =>
    link.mutate({ ...ids, externalContactId: meeting.externalContactId, noteLink: { id, value } });

  return (
    <Paper component="section" aria-label="Summary" sx={{ p: 2 }}>
      <Stack spacing={2}>
        <Typography variant="h3" component="h2">
          Summary
        </Typography>
        <TimeAndHost meeting={meeting} />
        <MeetingTypeRow {...{ meeting, readOnly, saveDrafts }} />
        <Explained by={readOnly ? PERMISSION_TOOLTIP : ''}>
          <ContactRecordSelector
            selectedContact={contact}
            onSearch={search}
            onSelect={linkRecord}
            isSaving={link.isPending}
            isDisabled={readOnly}
          />
        </Explained>
        {noteLinks.map((noteLink) => (
          <NoteLinkSelector
            key={noteLink.id}
            meeting={meeting}
            noteLink={noteLink}
            isSaving={link.isPending}
            isDisabled={readOnly}
            onChange={setNoteLink}
          />
        ))}
        {recordAddress && (
          <LabelledRow label="Link:">
            <Link href={recordAddress} target="_blank" rel="noreferrer" variant="body2">
              View Record
            </Link>
          </LabelledRow>
        )}
        {meeting.phoneNumbers.length > 0 && <NumbersRow numbers={meeting.phoneNumbers} />}
      </Stack>
    </Paper>
  );
}

function TimeAndHost({ meeting }: { meeting: Meeting }) {
  const { account } = useAccountContext();
  const isHost = meeting.accountId === account?.$id;
  return (
    <Stack direction="row" sx={{ alignItems: 'center', flexWrap: 'wrap', gap: 1.5 }}>
      <Typography variant="body2">{getLongDateTime(meeting.startTime || null)}</Typography>
      <Divider orientation="vertical" flexItem />
      <Chip
        size="small"
        avatar={<Avatar>{meeting.hostName.charAt(0)}</Avatar>}
        label={isHost ? 'You' : meeting.hostName}
      />
    </Stack>
  );
}

interface NoteLinkProps {
  meeting: Meeting;
  noteLink: NoteLink;
  isSaving: boolean;
  isDisabled: boolean;
  onChange: (id: string, value: string) => void;
}

/**
 * Menu for another record of the connected system that the notes belong to. It can be changed, but not
 * emptied.
 */
function NoteLinkSelector({ meeting, noteLink, isSaving, isDisabled, onChange }: NoteLinkProps) {
  const { id, label, value, displayValue, options } = noteLink;
  const search = useNoteLinkSearch(meeting, id);
  return (
    <LabelledRow label={`${label}:`}>
      <SearchableMenu
        label={label}
        placeholder={options ? label : 'Search'}
        value={value ? { id: value, name: displayValue ?? 'unknown' } : null}
        options={options?.map((option) => ({ id: option.value, name: option.label }))}
        loadOptions={options ? undefined : search}
        formatFailure={formatErrorMessage}
        isRequired
        onChange={(option) => option && option.id !== value && onChange(id, option.id)}
        saving={isSaving}
        disabled={isDisabled}
      />
    </LabelledRow>
  );
}

function NumbersRow({ numbers }: { numbers: string[] }) {
  const others = numbers.slice(2);
  return (
    <LabelledRow label="Phone Numbers:">
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        <Typography variant="body2">
          <PhoneNumbers values={numbers.slice(0, 2)} />
        </Typography>
        {others.length > 0 && (
          <Tooltip title={<PhoneNumbers values={others} />} placement="bottom">
            <Chip size="small" label={`+${others.length}`} />
          </Tooltip>
        )}
      </Stack>
    </LabelledRow>
  );
}
