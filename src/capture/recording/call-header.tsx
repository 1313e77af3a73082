import { Box, Divider, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import type { ComponentProps, ReactNode } from 'react';
import { LevelBar } from '../../audio/level-bar.tsx';
import { ContactRecordSelector } from '../../integrations/contact-record-selector.tsx';
import { formatContactList, getContacts } from '../../integrations/contacts.ts';
import { type MeetingTypeMenu, MeetingTypeSelector } from '../../meeting-types/meeting-type-selector.tsx';
import { EditMeetingNameField } from '../../meetings/edit-meeting-name-field.tsx';
import { useLinkContact } from '../../meetings/linked-record.ts';
import { type MeetingDetails, useUpdateMeetingName } from '../../meetings/meeting-details.ts';
import { useAlertContext } from '../../ui/alerts.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { getLongDateTime } from '../../ui/dates.ts';
import type { MenuOption } from '../../ui/menus/searchable-menu.tsx';
import { sourceLevel } from './held-state.ts';
import { PrivacyButton } from './privacy-button.tsx';
import { ElapsedTime, RecorderStatus } from './recorder-status.tsx';

interface Props {
  details: MeetingDetails;
  isRecording: boolean;
  isBotWaiting: boolean;
  isEarly: boolean;
  typeSelector: ComponentProps<typeof MeetingTypeMenu>;
}

/** Head of the live page: the meeting's name, the state of the recording, and the meeting's settings. */
export function CallHeader({ details, isRecording, isBotWaiting, isEarly, typeSelector }: Props) {
  const { meeting } = details;
  const { showAlert } = useAlertContext();
  const rename = useUpdateMeetingName({ teamId: meeting.teamId, meetingId: meeting.$id });
  const hasTime = useMediaQuery((theme) => theme.breakpoints.up('sm'), { noSsr: true });
  return (
    <HeaderLayout
      name={
        <EditMeetingNameField
          meetingDescription={meeting.description}
          isDescriptionGenerated={meeting.isDescriptionGenerated}
          onRename={rename}
          onMissingName={() => showAlert('Meeting name is required', 'error')}
        />
      }
      facts={
        <>
          {hasTime && (
            <>
              <Typography variant="body2">{getLongDateTime(meeting.startTime)}</Typography>
              <Divider orientation="vertical" flexItem />
            </>
          )}
          {!isEarly && (
            <>
              <ElapsedTime meetingId={meeting.$id} isRecording={isRecording} />
              <Divider orientation="vertical" flexItem />
              <Stack direction="row" sx={{ alignItems: 'center', gap: 0.5 }}>
                <AppIcon icon="mdi:microphone" fontSize="small" />
                <LevelBar level={sourceLevel} />
              </Stack>
            </>
          )}
          <PrivacyButton meeting={meeting} />
          {!isEarly && <RecorderStatus meetingId={meeting.$id} {...{ isRecording, isBotWaiting }} />}
        </>
      }
      selectors={
        <>
          <MeetingTypeSelector {...typeSelector} />
          <RecordSelector details={details} />
        </>
      }
    />
  );
}

/** Selector of the linked record. It shows the stored one, so that no link is claimed before it is saved. */
function RecordSelector({ details: { meeting, contact } }: { details: MeetingDetails }) {
  const { teamId, $id: meetingId } = meeting;
  const { mutate, isPending } = useLinkContact('Unable to connect record');
  const search = async (hint: string, signal: AbortSignal) =>
    formatContactList((await getContacts({ teamId, limit: 5, hint }, signal)).data);
  const link = (record: MenuOption | null) => mutate({ teamId, meetingId, contactId: record?.id ?? null });
  return (
    <ContactRecordSelector selectedContact={contact} onSearch={search} onSelect={link} isSaving={isPending} />
  );
}

interface LayoutProps {
  name: ReactNode;
  facts: ReactNode;
  selectors: ReactNode;
}

function HeaderLayout({ name, facts, selectors }: LayoutProps) {
  return (
    <Box
      component="header"
      sx={{
        display: 'flex',
        alignItems: 'flex-end',
        gap: 2,
        '@media (max-width: 919.95px)': { flexDirection: 'column', alignItems: 'stretch' },
      }}
    >
      <Stack sx={{ flexGrow: 1, minWidth: 0, gap: 1 }}>
        {name}
        <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>
          {facts}
        </Stack>
      </Stack>
      <Stack
        sx={{
          gap: 1,
          width: 420,
          flexShrink: 0,
          '@media (max-width: 1279.95px)': { width: 320 },
          '@media (max-width: 919.95px)': { width: '100%' },
        }}
      >
        {selectors}
      </Stack>
    </Box>
  );
}

export function CallHeaderSkeleton() {
  return (
    <HeaderLayout
      name={<Skeleton variant="rounded" height={40} sx={{ maxWidth: 420 }} />}
      facts={
        <>
          <Skeleton variant="rounded" width={200} height={20} />
          <Skeleton variant="rounded" width={64} height={24} />
        </>
      }
      selectors={
        <>
          <Skeleton variant="rounded" height={32} />
          <Skeleton variant="rounded" height={32} />
        </>
      }
    />
  );
}
