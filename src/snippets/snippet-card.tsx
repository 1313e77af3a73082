import { Box, Chip, IconButton, Stack, Tooltip, Typography } from '@mui/material';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { useChange } from '../core/change.ts';
import { PERMISSION_TOOLTIP, usePermissions } from '../core/permissions.tsx';
import type { Meeting, RecordingSnippet } from '../meetings/meeting.ts';
import { whySnippetsNotShared } from '../meetings/why-not-shared.ts';
import { getSharablePageScope } from '../sharing/page-tables.ts';
import { createSnippetSubmittal } from '../sharing/sharable-pages.ts';
import { ShareDialog } from '../sharing/share-dialog.tsx';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';
import { formatTime, getLongDate } from '../ui/dates.ts';
import { downloadFile } from '../ui/downloads.ts';
import { type RowAction, RowMenu } from '../ui/menus/row-menu.tsx';
import { OverflowToolTip } from '../ui/overflow-tooltip.tsx';
import { PlayingSnippetDialog } from './playing-snippet-dialog.tsx';
import { SnippetPicture } from './snippet-picture.tsx';
import { idsOf, snippetUrlQuery, useDeleteRecordingSnippet, useSnippetThumbnail } from './snippets.ts';

interface StatusChip {
  label: string;
  color: 'info' | 'success' | 'error';
  icon?: IconName;
  tooltip: string;
}

const STATUS_CHIPS: Partial<Record<RecordingSnippet['status'], StatusChip>> = {
  processing: { label: 'Progress', color: 'info', tooltip: 'The snippet is currently being processed' },
  completed: {
    label: 'Completed',
    color: 'success',
    icon: 'mdi:check',
    tooltip: 'This snippet has been successfully completed',
  },
  failed: { label: 'Failed', color: 'error', icon: 'mdi:close', tooltip: 'This snippet failed to process' },
};

/** Card width at which day and times no longer fit in one line. */
const NARROW = '@container (max-width: 270px)';

interface Props {
  meeting: Meeting;
  snippet: RecordingSnippet;
  readOnly: boolean;
}

export function SnippetCard({ meeting, snippet, readOnly }: Props) {
  const { title, description, startTime, endTime, status, $createdAt } = snippet;
  const [dialog, setDialog] = useState<'play' | 'share'>();
  const close = () => setDialog(undefined);
  const chip = STATUS_CHIPS[status];
  return (
    <Box
      component="article"
      aria-label={title}
      sx={{
        display: 'grid',
        gridTemplateColumns: { xs: '96px 1fr auto', sm: '160px 1fr auto' },
        gap: { xs: 1, sm: 2 },
      }}
    >
      <MediaBox
        teamId={meeting.teamId}
        snippet={snippet}
        isPlaying={dialog === 'play'}
        onPlay={() => setDialog('play')}
      />
      <Box sx={{ minWidth: 0, containerType: 'inline-size' }}>
        <OverflowToolTip fontWeight={700} sx={{ width: 1 }}>
          {title}
        </OverflowToolTip>
        <Stack
          direction="row"
          sx={{ flexWrap: 'wrap', alignItems: 'center', columnGap: 1, rowGap: 0.5, color: 'text.secondary' }}
        >
          <Typography variant="body2" sx={{ [NARROW]: { width: 1 } }}>
            {getLongDate($createdAt)}
          </Typography>
          <Box component="span" aria-hidden sx={{ [NARROW]: { display: 'none' } }}>
            |
          </Box>
          <Typography variant="body2">
            {formatTime(startTime)} - {formatTime(endTime)}
          </Typography>
          {chip && (
            <Tooltip title={chip.tooltip} placement="bottom">
              <Chip
                size="small"
                label={chip.label}
                color={chip.color}
                icon={chip.icon && <AppIcon icon={chip.icon} />}
              />
            </Tooltip>
          )}
        </Stack>
        <OverflowToolTip variant="body2" color="text.secondary" sx={{ width: 1 }}>
          {description}
        </OverflowToolTip>
      </Box>
      <SnippetMenu {...{ meeting, snippet, readOnly }} onShare={() => setDialog('share')} />
      {dialog === 'play' && (
        <PlayingSnippetDialog teamId={meeting.teamId} snippet={snippet} onClose={close} />
      )}
      {dialog === 'share' && (
        <ShareDialog
          teamId={meeting.teamId}
          submitLabel="Copy Link"
          createLink={(expiresIn) => createSnippetSubmittal({ ...idsOf(meeting.teamId, snippet), expiresIn })}
          failure="Failed to create submittal"
          onClose={close}
        />
      )}
    </Box>
  );
}

interface MediaBoxProps {
  teamId: string;
  snippet: RecordingSnippet;
  isPlaying: boolean;
  onPlay: () => void;
}

function MediaBox({ teamId, snippet, isPlaying, onPlay }: MediaBoxProps) {
  const thumbnail = useSnippetThumbnail(teamId, snippet);
  return (
    <SnippetPicture thumbnail={thumbnail} alt="Snippet Thumbnail" sx={{ height: { xs: 64, sm: 100 } }}>
      {snippet.status === 'completed' && (
        <IconButton
          aria-label={`Play ${snippet.title}`}
          onClick={onPlay}
          sx={{ color: 'white', bgcolor: 'rgba(0, 0, 0, 0.5)', '&:hover': { bgcolor: 'rgba(0, 0, 0, 0.7)' } }}
        >
          <AppIcon icon={isPlaying ? 'material-symbols:pause' : 'material-symbols:play-arrow'} />
        </IconButton>
      )}
    </SnippetPicture>
  );
}

function SnippetMenu({ meeting, snippet, readOnly, onShare }: Props & { onShare: () => void }) {
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const queryClient = useQueryClient();
  const remove = useDeleteRecordingSnippet();
  const ids = idsOf(meeting.teamId, snippet);
  const download = useChange(async () => downloadFile(await queryClient.fetchQuery(snippetUrlQuery(ids))));
  if (snippet.status === 'processing') return <span />;

  const mayShare = hasScope(getSharablePageScope('edit', meeting.accountId, account?.$id));
  const actions: RowAction[] = [
    {
      label: 'Share',
      icon: 'mdi:share-outline',
      refusal: mayShare ? whySnippetsNotShared(meeting) : PERMISSION_TOOLTIP,
      onClick: onShare,
    },
    { label: 'Download', icon: 'material-symbols:download', onClick: () => download.mutate() },
  ];
  const deletion: RowAction = {
    label: 'Delete',
    icon: 'mdi:delete-outline',
    danger: true,
    refusal: readOnly ? PERMISSION_TOOLTIP : undefined,
    onClick: () => remove.mutate(ids),
  };
  return (
    <div>
      <RowMenu
        label={snippet.title}
        actions={snippet.status === 'completed' ? [...actions, deletion] : [deletion]}
        isPending={download.isPending}
      />
    </div>
  );
}
