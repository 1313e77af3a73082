import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Switch from '@mui/material/Switch';
import Tooltip from '@mui/material/Tooltip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { useAlertContext } from '../core/alerts.tsx';
import { formatErrorMessage } from '../core/api/errors.ts';
import { usePermissions } from '../core/permissions.tsx';
import { useContactSearch } from '../integrations/contacts.ts';
import { DEFAULT_MEETING_TYPE, useMeetingTypes } from '../meeting-types/meeting-types.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { PersonalMeetingTypeChip } from '../ui/personal-meeting-type-chip.tsx';
import { type MenuOption, SearchableMenu } from '../ui/searchable-menu.tsx';
import type { EventStatus } from './event-status.ts';
import {
  canToggleMeetingPrivacy,
  type MeetingDetails,
  type NoteLink,
  useChangeMeetingType,
  useLinkContact,
  useMeetingAutojoin,
  useNoteLinkSearch,
  useSetPrivacy,
} from './meeting-details.ts';

const PRIVATE_HINT = 'This meeting is private, only you can view it. ATS sync for this meeting is paused.';
const PUBLIC_HINT =
  "This meeting is visible team-wide. Anyone with access can view it, and we'll sync notes to the ATS automatically where possible.";

interface Props {
  details: MeetingDetails;
  status: EventStatus;
}

/** What can be set for a meeting from the calendar. Every control shows what the service has stored. */
export function MeetingSettings({ details, status }: Props) {
  const linkContact = useLinkContact();
  return (
    <Stack sx={{ gap: 1.5 }}>
      {details.meeting.meetingUrl && status === 'future' && <AutoJoinRow details={details} />}
      <PrivacyRow details={details} />
      <MeetingTypeRow details={details} />
      <RecordRow details={details} linkContact={linkContact} />
      {details.noteLinks.map((noteLink) => (
        <NoteLinkRow key={noteLink.id} noteLink={noteLink} details={details} linkContact={linkContact} />
      ))}
    </Stack>
  );
}

function Row({ label, hint, children }: { label: string; hint?: string; children: ReactNode }) {
  return (
    <Stack
      direction="row"
      sx={{
        alignItems: 'center',
        justifyContent: 'space-between',
        gap: 2,
        minHeight: 38,
        '& > :last-child': { maxWidth: '60%' },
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
      {children}
    </Stack>
  );
}

interface ToggleProps {
  label: string;
  checked: boolean;
  saving: boolean;
  disabled?: boolean;
  onChange: (checked: boolean) => void;
}

function Toggle({ label, checked, saving, disabled, onChange }: ToggleProps) {
  if (saving) return <CircularProgress size={16} aria-label="Saving" sx={{ mr: 2 }} />;
  return (
    <Switch
      checked={checked}
      disabled={disabled}
      onChange={(_, next) => onChange(next)}
      slotProps={{ input: { 'aria-label': label } }}
    />
  );
}

function AutoJoinRow({ details: { meeting } }: Pick<Props, 'details'>) {
  const { mutate, isPending } = useMeetingAutojoin();
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  return (
    <Row label="Bot Auto Joins">
      <Toggle
        label="Bot Auto Joins"
        checked={meeting.tags.includes('autoJoin')}
        saving={isPending}
        onChange={(autoJoinEnabled) => mutate({ ...ids, autoJoinEnabled })}
      />
    </Row>
  );
}

function PrivacyRow({ details: { meeting } }: Pick<Props, 'details'>) {
  const { showAlert } = useAlertContext();
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const { mutate, isPending } = useSetPrivacy();
  const canToggle = canToggleMeetingPrivacy(hasScope, meeting.accountId, account?.$id);
  const change = (isPrivate: boolean) =>
    mutate(
      { teamId: meeting.teamId, meetingId: meeting.$id, private: isPrivate },
      { onError: (error) => showAlert(formatErrorMessage(error), 'error') },
    );
  return (
    <Row label="Make Meeting Private" hint={meeting.private ? PRIVATE_HINT : PUBLIC_HINT}>
      <Tooltip
        title={canToggle ? '' : "Your role doesn't allow changes to this setting. Contact your admin."}
      >
        <span>
          <Toggle
            label="Make Meeting Private"
            checked={meeting.private}
            saving={isPending}
            disabled={!canToggle}
            onChange={change}
          />
        </span>
      </Tooltip>
    </Row>
  );
}

function MeetingTypeRow({ details: { meeting } }: Pick<Props, 'details'>) {
  const { data: meetingTypes = [] } = useMeetingTypes(meeting.teamId);
  const { mutate, isPending } = useChangeMeetingType();
  const types = [DEFAULT_MEETING_TYPE, ...meetingTypes];
  const toOption = ({ $id, name }: typeof DEFAULT_MEETING_TYPE) => ({ id: $id, name });
  const current = types.find(({ $id }) => $id === meeting.meetingTypeId) ?? DEFAULT_MEETING_TYPE;

  const change = (option: MenuOption | null) => {
    const chosen = meetingTypes.find(({ $id }) => $id === option?.id);
    mutate({ teamId: meeting.teamId, meetingId: meeting.$id, meetingTypeId: chosen?.$id ?? null });
  };
  return (
    <Row label="Meeting Type">
      <SearchableMenu
        label="Meeting Type"
        value={toOption(current)}
        options={types.map(toOption)}
        onChange={change}
        saving={isPending}
        renderOptionEndAdornment={({ id }) =>
          types.find(({ $id }) => $id === id)?.scope === 'account' && <PersonalMeetingTypeChip />
        }
      />
    </Row>
  );
}

interface LinkProps {
  details: MeetingDetails;
  /** One for all links: they are stored together. */
  linkContact: ReturnType<typeof useLinkContact>;
}

function RecordRow({ details: { meeting, contact, noteLinks }, linkContact }: LinkProps) {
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
    <Row label="Record Name">
      <SearchableMenu
        label="Record Name"
        placeholder="Search for a contact"
        value={contact}
        loadOptions={search}
        onChange={change}
        saving={linkContact.isPending}
      />
    </Row>
  );
}

function NoteLinkRow({ details, noteLink, linkContact }: LinkProps & { noteLink: NoteLink }) {
  const { meeting, noteLinks } = details;
  const { id, label, value, displayValue, options } = noteLink;
  const search = useNoteLinkSearch(meeting, id);
  const change = (option: MenuOption | null) =>
    linkContact.mutate({
      teamId: meeting.teamId,
      meetingId: meeting.$id,
      contactId: meeting.externalContactId,
      noteLinks: [...noteLinks.filter((other) => other.id !== id), { id, value: option?.id }],
    });
  return (
    <Row label={label}>
      <SearchableMenu
        label={label}
        placeholder={label}
        value={value ? { id: value, name: displayValue ?? 'unknown' } : null}
        options={options?.map((option) => ({ id: option.value, name: option.label }))}
        loadOptions={options ? undefined : search}
        onChange={change}
        saving={linkContact.isPending}
      />
    </Row>
  );
}
