import { Box, Chip, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { DeleteAttachmentDialog } from '../meetings/attachment-dialogs.tsx';
import { useOpenAttachment } from '../meetings/attachments.ts';
import type { Meeting, MeetingAttachment } from '../meetings/meeting.ts';
import { useMeetingRights } from '../meetings/meeting-rights.ts';
import { UnreadChip } from '../meetings/unread-chip.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { formatDate } from '../ui/dates.ts';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { OverflowSpan } from '../ui/overflow-span.tsx';
import { getDocumentExtension, withoutExtension } from './attachment-labels.ts';

interface RowProps {
  meeting: Meeting;
  attachment: MeetingAttachment;
  uploader: string;
}

export function AttachmentRow({ meeting, attachment, uploader }: RowProps) {
  const can = useMeetingRights(meeting.accountId);
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const view = useOpenAttachment(ids);
  const [isRemoving, setIsRemoving] = useState(false);

  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: { xs: '1fr', sm: '6fr 2fr 2fr 2fr' },
        alignItems: 'center',
        gap: 1,
        py: 1.5,
        borderBottom: 1,
        borderColor: 'divider',
      }}
    >
      <Box sx={{ minWidth: 0 }}>
        <OverflowSpan sx={{ fontWeight: 600 }}>{withoutExtension(attachment.filename)}</OverflowSpan>
        <Stack direction="row" sx={{ flexWrap: 'wrap', alignItems: 'center', columnGap: 1 }}>
          <Typography variant="body2" sx={{ color: 'text.secondary' }}>
            By: {uploader}
          </Typography>
          {attachment.isUnreadable && <UnreadChip />}
        </Stack>
      </Box>
      <Chip
        size="small"
        variant="outlined"
        label={getDocumentExtension(attachment.filetype)}
        sx={{ justifySelf: 'start', borderRadius: 0.5 }}
      />
      <Typography variant="body2">{formatDate(attachment.$createdAt)}</Typography>
      <Stack direction="row" sx={{ justifyContent: 'flex-end' }}>
        <IconButtonTooltip title="View attachment" size="small" onClick={() => view.mutate(attachment)}>
          <AppIcon icon="mdi:open-in-new" />
        </IconButtonTooltip>
        {can.delete && (
          <IconButtonTooltip
            title="Delete attachment"
            size="small"
            color="error"
            onClick={() => setIsRemoving(true)}
          >
            <AppIcon icon="mdi:delete-outline" />
          </IconButtonTooltip>
        )}
      </Stack>
      {isRemoving && (
        <DeleteAttachmentDialog meeting={ids} attachment={attachment} onClose={() => setIsRemoving(false)} />
      )}
    </Box>
  );
}
