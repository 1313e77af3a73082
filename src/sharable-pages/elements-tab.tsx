import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import type { RecordingSnippet } from '../meetings/meeting.ts';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { whySnippetsNotShared } from '../meetings/why-not-shared.ts';
import { datasourceKey } from '../sharing/sharable-pages.ts';
import { SnippetPicture } from '../snippets/snippet-picture.tsx';
import { useSnippetThumbnail } from '../snippets/snippets.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatTime, getLongDate } from '../ui/dates.ts';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { formatFileSize } from './file-size.ts';
import { type PageDraft, toggleItem } from './page-draft.ts';
import { documentItems, hiddenNote, type PageItem, snippetItems, useMeetingsOfPage } from './page-items.ts';
import { SelectableCard } from './selectable-card.tsx';

interface Props {
  reference: MeetingDetails;
  draft: PageDraft;
  change: (part: Partial<PageDraft>) => void;
  /** Items of the stored page that are of meetings which were deleted, or which the member may not see. */
  hidden: PageItem[];
}

/**
 * The editor's tab with the snippets and documents that can be put on the page: first those of this meeting,
 * then those of the other chosen ones.
 */
export function ElementsTab({ reference, draft, change, hidden }: Props) {
  const others = useMeetingsOfPage(reference.meeting.teamId, draft.meetingIds);
  const meetings = [reference, ...others.meetings];
  const renderItem = (item: PageItem, row: ReactNode) => (
    <SelectableCard
      key={datasourceKey(item)}
      label={item.nickname || item.title}
      isSelected={draft.items.some((each) => datasourceKey(each) === datasourceKey(item))}
      onSelect={() => change({ items: toggleItem(draft.items, item) })}
    >
      {row}
    </SelectableCard>
  );
  const renderItems = (type: PageItem['type'], itemsOf: (details: MeetingDetails) => PageItem[]) => (
    <>
      {meetings.flatMap((details) =>
        itemsOf(details).map((item) =>
          renderItem(
            item,
            item.snippet ? (
              <SnippetRow teamId={details.meeting.teamId} snippet={item.snippet} meeting={details.meeting} />
            ) : (
              <DocumentRow item={item} meeting={details.meeting} />
            ),
          ),
        ),
      )}
      {hidden.filter((item) => item.type === type).map((item) => renderItem(item, <HiddenRow item={item} />))}
      {others.isLoading && <Loading size={24} />}
    </>
  );
  const { meeting } = reference;
  const hasSnippets = meeting.recordingSnippets.length > 0;
  const noSnippets = hasSnippets ? whySnippetsNotShared(meeting) : "Your meeting doesn't have any snippets";
  return (
    <Stack sx={{ gap: 1 }}>
      <Typography variant="h4" component="h2">
        Snippets
      </Typography>
      {noSnippets && <Typography color="textSecondary">{noSnippets}</Typography>}
      {renderItems('snippet', snippetItems)}
      <Typography variant="h4" component="h2" sx={{ mt: 2 }}>
        Documents
      </Typography>
      {reference.documents.length === 0 && (
        <Typography color="textSecondary">Your meeting doesn't have any documents</Typography>
      )}
      {renderItems('document', documentItems)}
      {others.error && <NotLoaded message="Another meeting couldn't be loaded." onRetry={others.retry} />}
    </Stack>
  );
}

const LINE = { width: 1 };

interface RowProps {
  meeting: MeetingDetails['meeting'];
}

function SnippetRow({ teamId, snippet, meeting }: RowProps & { teamId: string; snippet: RecordingSnippet }) {
  const thumbnail = useSnippetThumbnail(teamId, snippet);
  return (
    <>
      <SnippetPicture thumbnail={thumbnail} alt="" sx={{ flexShrink: 0, width: 120, height: 68 }}>
        {!thumbnail.isLoading && (
          <AppIcon
            icon="mdi:play-circle"
            width={28}
            height={28}
            sx={{ color: thumbnail.data ? 'common.white' : 'text.secondary' }}
          />
        )}
      </SnippetPicture>
      <Box sx={{ minWidth: 0, flexGrow: 1 }}>
        <OverflowToolTip fontWeight={700} sx={LINE}>
          {snippet.title}
        </OverflowToolTip>
        <Typography variant="body2" color="textSecondary">
          {formatTime(snippet.startTime)}–{formatTime(snippet.endTime)}
        </Typography>
        {snippet.description && (
          <OverflowToolTip variant="body2" color="text.secondary" sx={LINE}>
            {snippet.description}
          </OverflowToolTip>
        )}
        <MeetingLine meeting={meeting} />
      </Box>
    </>
  );
}

function DocumentRow({ item, meeting }: RowProps & { item: PageItem }) {
  return (
    <Box sx={{ minWidth: 0, flexGrow: 1 }}>
      <OverflowToolTip fontWeight={700} sx={LINE}>
        {item.title}
      </OverflowToolTip>
      <MeetingLine meeting={meeting} />
      <Typography variant="body2" color="textSecondary">
        {getLongDate(item.document?.updatedAt)} · {formatFileSize(item.document?.size ?? 0)}
      </Typography>
      {item.document?.hasGaps && (
        <Typography variant="body2" sx={{ color: 'goldBase.10' }}>
          Not finished: something still stands in brackets.
        </Typography>
      )}
    </Box>
  );
}

const HiddenRow = ({ item }: { item: PageItem }) => (
  <Box sx={{ minWidth: 0, flexGrow: 1 }}>
    <OverflowToolTip fontWeight={700} sx={LINE}>
      {item.nickname || item.title}
    </OverflowToolTip>
    <Typography variant="body2" color="textSecondary">
      {hiddenNote(item)}
    </Typography>
  </Box>
);

const MeetingLine = ({ meeting }: RowProps) => (
  <OverflowToolTip variant="body2" color="text.secondary" sx={LINE}>
    {`Meeting: ${meeting.description}`}
  </OverflowToolTip>
);
