import { Box, Divider, Stack, Tooltip, Typography } from '@mui/material';
import { useState } from 'react';
import { DeleteAttachmentDialog, UploadAttachmentDialog } from '../../meetings/attachment-dialogs.tsx';
import { useOpenAttachment } from '../../meetings/attachments.ts';
import {
  type Meeting,
  type MeetingAttachment,
  type MeetingIds,
  MOST_ATTACHMENTS,
} from '../../meetings/meeting.ts';
import { UnreadChip } from '../../meetings/unread-chip.tsx';
import { AppIcon } from '../../ui/app-icon.tsx';
import { IconButtonTooltip } from '../../ui/icon-button-tooltip.tsx';
import { OverflowSpan } from '../../ui/overflow-span.tsx';
import { SteadyButton } from '../../ui/steady-button.tsx';

/** The documents that members added to the meeting. */
export function LiveAttachments({ meeting }: { meeting: Meeting }) {
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const [isUploadOpen, setIsUploadOpen] = useState(false);
  const [toRemove, setToRemove] = useState<MeetingAttachment>();
  const isFull = meeting.documents.length >= MOST_ATTACHMENTS;

  return (
    <Box component="section" aria-label="Attachments">
      <Divider sx={{ my: 2 }} />
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between' }}>
        <Typography variant="h4" component="h3">
          Attachments
        </Typography>
        <Tooltip title={isFull ? 'You can only upload upto 5 documents per meeting' : ''}>
          <span>
            <SteadyButton
              variant="outlined"
              color="grey"
              size="small"
              disabled={isFull}
              startIcon={<AppIcon icon="material-symbols:upload" />}
              onClick={() => setIsUploadOpen(true)}
            >
              Upload
            </SteadyButton>
          </span>
        </Tooltip>
      </Stack>
      {meeting.documents.map((attachment) => (
        <AttachmentRow
          key={attachment.$id}
          meeting={ids}
          attachment={attachment}
          onRemove={() => setToRemove(attachment)}
        />
      ))}
      {isUploadOpen && <UploadAttachmentDialog meeting={ids} onClose={() => setIsUploadOpen(false)} />}
      {toRemove && (
        <DeleteAttachmentDialog meeting={ids} attachment={toRemove} onClose={() => setToRemove(undefined)} />
      )}
    </Box>
  );
}

interface RowProps {
  meeting: MeetingIds;
  attachment: MeetingAttachment;
  onRemove: () => void;
}

function AttachmentRow({ meeting, attachment, onRemove }: RowProps) {
  const { filename: name } = attachment;
  // Each row sends its own requests, so that a slow file holds up no other.
  const view = useOpenAttachment(meeting);
  return (
    <Stack
      direction="row"
      sx={{
        alignItems: 'center',
        gap: 1,
        height: 40,
        mt: 1,
        px: 1.5,
        border: 1,
        borderColor: 'greyBase.80',
        bgcolor: 'background.paper',
        borderRadius: 1,
        // Buttons show under the pointer. A touch screen has none, so they always show there.
        '@media (hover: hover)': {
          '& .actions': { opacity: 0, transition: 'opacity 0.2s' },
          '&:hover .actions, &:focus-within .actions': { opacity: 1 },
        },
      }}
    >
      <OverflowSpan sx={{ flexGrow: 1 }}>{name}</OverflowSpan>
      {attachment.isUnreadable && <UnreadChip />}
      <Box className="actions" sx={{ display: 'flex', flexShrink: 0 }}>
        <IconButtonTooltip title={`View ${name}`} size="small" onClick={() => view.mutate(attachment)}>
          <AppIcon icon="mdi:open-in-new" fontSize="small" />
        </IconButtonTooltip>
        <IconButtonTooltip title={`Remove ${name}`} size="small" color="error" onClick={onRemove}>
          <AppIcon icon="mdi:delete-outline" fontSize="small" />
        </IconButtonTooltip>
      </Box>
    </Stack>
  );
}
