import { Box, Stack, Typography } from '@mui/material';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { useMeetings } from '../meetings/meetings.ts';
import { whyNotShared } from '../meetings/why-not-shared.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { getLongDateTime } from '../ui/dates.ts';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { type PageDraft, toggleMeeting } from './page-draft.ts';
import { SelectableCard } from './selectable-card.tsx';

const MOST_MEETINGS = 1000;

interface Props {
  reference: MeetingDetails;
  draft: PageDraft;
  setDraft: (draft: PageDraft) => void;
}

/**
 * The editor's tab with the contact's other meetings, whose snippets and documents can be put on the page
 * too.
 */
export function MeetingsTab({ reference: { meeting, contact }, draft, setDraft }: Props) {
  const { teamId, $id, externalContactId } = meeting;
  const list = useMeetings({
    teamId,
    limit: MOST_MEETINGS,
    externalContactId: externalContactId ?? undefined,
    config: { enabled: Boolean(externalContactId) },
  });
  const others = list.data?.pages
    .flatMap(({ data }) => data.meetings)
    .filter((other) => other.$id !== $id && !other.deletionId && !whyNotShared(other));
  return (
    <Stack sx={{ gap: 1 }}>
      <Typography variant="h4" component="h2">
        Other Meetings from {contact?.name}
      </Typography>
      <Typography variant="body2" color="textSecondary" sx={{ overflowWrap: 'anywhere' }}>
        ATS ID: {externalContactId}
      </Typography>
      {!externalContactId && (
        <Typography color="textSecondary">Your meeting doesn't have a connected record</Typography>
      )}
      {list.isLoading && <Loading size={24} />}
      {list.isLoadingError && (
        <NotLoaded message="The other meetings couldn't be loaded." onRetry={list.refetch} />
      )}
      {externalContactId && others?.length === 0 && (
        <Typography color="textSecondary">There is no other meeting with this contact.</Typography>
      )}
      {others?.map((other) => (
        <SelectableCard
          key={other.$id}
          label={other.description}
          isSelected={draft.meetingIds.includes(other.$id)}
          onSelect={() => setDraft(toggleMeeting(draft, other.$id))}
        >
          <Box sx={{ minWidth: 0, flexGrow: 1 }}>
            <OverflowToolTip fontWeight={700} sx={{ width: 1 }}>
              {other.description}
            </OverflowToolTip>
            <Typography
              variant="body2"
              sx={{ display: 'flex', alignItems: 'center', gap: 0.5, color: 'text.secondary' }}
            >
              <AppIcon icon="mdi:clock-outline" />
              {getLongDateTime(other.$createdAt)}
            </Typography>
          </Box>
        </SelectableCard>
      ))}
    </Stack>
  );
}
