import { Typography } from '@mui/material';
import { useState } from 'react';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { FileDropzone } from '../ui/file-dropzone.tsx';
import { useDeleteAttachment, useUploadContext } from './attachments.ts';
import type { MeetingAttachment, MeetingIds } from './meeting.ts';

interface UploadProps {
  meeting: MeetingIds;
  onClose: () => void;
}

/** Dialog that adds a document to a meeting, as further material for the service's texts. */
export function UploadAttachmentDialog({ meeting, onClose }: UploadProps) {
  const { mutate } = useUploadContext();
  const [file, setFile] = useState<File>();
  const [isReady, setIsReady] = useState(false);
  const add = () => file && mutate({ ...meeting, file, fileName: file.name }, { onSuccess: onClose });
  return (
    <DialogFrame title="Upload Attachment" onClose={onClose} submitLabel={isReady && 'Add'} onSubmit={add}>
      <Typography sx={{ mb: 2, color: 'text.secondary' }}>
        Upload relevant candidate documents like their resume, cover letter or job description to enrich the
        meeting context. Noterra will use this content to improve summaries and create a dedicated Notes
        category.
        <br />
        Don't worry, these documents are not sent to your ATS to avoid duplicates.
      </Typography>
      <FileDropzone isUploaded={isReady} setIsUploaded={setIsReady} onFileSelected={setFile} />
    </DialogFrame>
  );
}

interface DeleteProps {
  meeting: MeetingIds;
  attachment: MeetingAttachment;
  onClose: () => void;
}

export function DeleteAttachmentDialog({ meeting, attachment, onClose }: DeleteProps) {
  const { mutate } = useDeleteAttachment();
  return (
    <DialogFrame
      title="Remove Attachment"
      onClose={onClose}
      isPersistent
      danger
      submitLabel="Remove"
      // Closes after a failure too: a colleague may have removed the attachment already.
      onSubmit={() => mutate({ ...meeting, attachmentId: attachment.$id }, { onSettled: onClose })}
    >
      <Typography sx={{ color: 'text.secondary' }}>
        Are you sure you want to remove this attachment?
      </Typography>
    </DialogFrame>
  );
}
