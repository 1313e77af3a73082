import { Button, Paper, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { PERMISSION_TOOLTIP, ReadOnlyTooltip } from '../core/permissions.tsx';
import { UploadAttachmentDialog } from '../meetings/attachment-dialogs.tsx';
import { type Meeting, MOST_ATTACHMENTS } from '../meetings/meeting.ts';
import { MEMBER_OPTIONS_LIMIT } from '../members/member-options.ts';
import { useListTeamMembers } from '../members/team-members.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import { IconButtonTooltip } from '../ui/icon-button-tooltip.tsx';
import { AttachmentRow } from './attachment-row.tsx';
import noAttachments from './pictures/no-attachments.svg';

/** The tab with the documents that members added to the meeting. */
export function AttachmentsTab({ meeting, readOnly = false }: { meeting: Meeting; readOnly?: boolean }) {
  const { data: members } = useListTeamMembers(meeting.teamId, 0, MEMBER_OPTIONS_LIMIT);
  const [isUploading, setIsUploading] = useState(false);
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
      {isUploading && (
        <UploadAttachmentDialog
          meeting={{ teamId: meeting.teamId, meetingId: meeting.$id }}
          onClose={() => setIsUploading(false)}
        />
      )}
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
