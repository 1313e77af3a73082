import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Chip from '@mui/material/Chip';
import Paper from '@mui/material/Paper';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQueryClient } from '@tanstack/react-query';
import { useState } from 'react';
import { openAttachment, useAttachmentUpload, useDeleteAttachment } from '../capture/meeting-additions.ts';
import type { Meeting, MeetingAttachment } from '../capture/meetings.ts';
import { useAccountContext } from '../core/account.tsx';
import { useAlertContext } from '../core/alerts.tsx';
import { CanAccess, PERMISSION_TOOLTIP, ReadOnlyTooltip } from '../core/permissions.tsx';
import { meetingDetailsQuery } from '../dashboard/meeting-details.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { DeleteAttachmentDialog, UploadAttachmentDialog } from '../ui/attachment-dialogs.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { Logger } from '../ui/logger.ts';
import { OverflowSpan } from '../ui/overflow-span.tsx';
import { formatDate, getDocumentExtension, withoutExtension } from './attachment-labels.ts';
import { getMeetingScope } from './meeting-scope.ts';
import noAttachments from './pictures/no-attachments.svg';

const MOST_ATTACHMENTS = 5;

/** The documents that members added to the meeting. */
export function AttachmentsTab({ meeting, readOnly = false }: { meeting: Meeting; readOnly?: boolean }) {
  const { showAlert } = useAlertContext();
  const { data: members } = useListTeamMembers(meeting.teamId, 0, MEMBER_OPTIONS_LIMIT);
  const [isUploading, setIsUploading] = useState(false);
  const upload = useAttachmentUpload({ teamId: meeting.teamId, meetingId: meeting.$id });
  const isFull = meeting.documents.length >= MOST_ATTACHMENTS;
  const uploadTooltip = isFull ? 'You can upload upto 5 documents per meeting' : 'Upload attachment';

  return (
    <Paper component="section" aria-label="Attachments" sx={{ p: 2 }}>
      <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 1 }}>
        <Typography variant="h3" component="h2">
          Attachments
        </Typography>
        <IconButtonTooltip
          title={readOnly ? PERMISSION_TOOLTIP : uploadTooltip}
          aria-label="create document"
          disabled={readOnly || isFull}
          onClick={() => setIsUploading(true)}
        >
          <AppIcon icon="mdi:plus" />
        </IconButtonTooltip>
      </Stack>
      {meeting.documents.length === 0 && (
        <NoAttachments readOnly={readOnly} onAdd={() => setIsUploading(true)} />
      )}
      {meeting.documents.map((attachment) => (
        <AttachmentRow
          key={attachment.$id}
          meeting={meeting}
          attachment={attachment}
          uploader={
            members?.memberships.find(({ accountId }) => accountId === attachment.uploadedBy)?.name ??
            'Unknown'
          }
        />
      ))}
      <UploadAttachmentDialog
        open={isUploading}
        onClose={() => setIsUploading(false)}
        onUpload={upload}
        onMissingFile={() => showAlert('Please select a file', 'warning')}
      />
    </Paper>
  );
}

function NoAttachments({ readOnly, onAdd }: { readOnly: boolean; onAdd: () => void }) {
  return (
    <Stack spacing={2} sx={{ alignItems: 'center', textAlign: 'center', py: 4 }}>
      <img src={noAttachments} alt="" width={80} height={80} />
      <Typography sx={{ color: 'text.secondary', maxWidth: 560 }}>
        No attachment found. Upload relevant candidate documents like their resume, cover letter or job
        description to enrich the meeting context.
        <br />
        Don't worry, these documents are not sent to your ATS to avoid duplicates.
      </Typography>
      <ReadOnlyTooltip readOnly={readOnly}>
        <Button
          variant="outlined"
          startIcon={<AppIcon icon="mdi:plus" />}
          disabled={readOnly}
          onClick={onAdd}
        >
          Add an attachment
        </Button>
      </ReadOnlyTooltip>
    </Stack>
  );
}

interface RowProps {
  meeting: Meeting;
  attachment: MeetingAttachment;
  uploader: string;
}

function AttachmentRow({ meeting, attachment, uploader }: RowProps) {
  const { account } = useAccountContext();
  const { showAlert } = useAlertContext();
  const queryClient = useQueryClient();
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const removal = useDeleteAttachment();
  const [isRemoving, setIsRemoving] = useState(false);

  const view = () =>
    openAttachment(ids, attachment).catch((error) => {
      Logger.error('Error fetching attachment', error);
      showAlert('Error fetching attachment', 'error');
    });
  const remove = (attachmentId: string) =>
    removal.mutate(
      { ...ids, attachmentId },
      {
        onSuccess: async () => {
          await queryClient.invalidateQueries({
            queryKey: meetingDetailsQuery(ids.teamId, ids.meetingId).queryKey,
          });
          showAlert('Attachment deleted successfully', 'success');
        },
        onSettled: () => setIsRemoving(false),
      },
    );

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
        <Typography variant="body2" sx={{ color: 'text.secondary' }}>
          By: {uploader}
        </Typography>
      </Box>
      <Chip
        size="small"
        variant="outlined"
        label={getDocumentExtension(attachment.filetype)}
        sx={{ justifySelf: 'start', borderRadius: 0.5 }}
      />
      <Typography variant="body2">{formatDate(attachment.$createdAt)}</Typography>
      <Stack direction="row" sx={{ justifyContent: 'flex-end' }}>
        <IconButtonTooltip title="View attachment" size="small" onClick={view}>
          <AppIcon icon="mdi:open-in-new" />
        </IconButtonTooltip>
        <CanAccess scope={getMeetingScope('delete', meeting.accountId, account?.$id)}>
          <IconButtonTooltip
            title="Delete attachment"
            size="small"
            color="error"
            onClick={() => setIsRemoving(true)}
          >
            <AppIcon icon="mdi:delete-outline" />
          </IconButtonTooltip>
        </CanAccess>
      </Stack>
      <DeleteAttachmentDialog
        open={isRemoving}
        attachment={attachment}
        isDeleteAttachmentPending={removal.isPending}
        onRemoveAttachment={remove}
        onClose={() => setIsRemoving(false)}
      />
    </Box>
  );
}
