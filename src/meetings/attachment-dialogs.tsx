import Button from '@mui/material/Button';
import CircularProgress from '@mui/material/CircularProgress';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { type ReactNode, useId, useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { FileDropzone } from '../ui/file-dropzone.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';

interface FrameProps {
  open: boolean;
  title: string;
  onClose: () => void;
  /** Escape and a click beside the dialog do nothing. */
  isPersistent?: boolean;
  children: ReactNode;
}

function Frame({ open, title, onClose, isPersistent = false, children }: FrameProps) {
  const titleId = useId();
  return (
    <StyledDialog open={open} onClose={isPersistent ? undefined : onClose} aria-labelledby={titleId}>
      <DialogTitle id={titleId}>{title}</DialogTitle>
      <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
        <AppIcon icon="mdi:close" />
      </IconButton>
      {children}
    </StyledDialog>
  );
}

const spinner = <CircularProgress size={12} color="inherit" aria-label="Loading" />;

interface UploadProps {
  open: boolean;
  onClose: () => void;
  /** Uploads the file and reports what came of it. Fails when it did not work; the dialog then stays. */
  onUpload: (file: File) => Promise<unknown>;
  /** Called when there is no file to upload. */
  onMissingFile: () => void;
}

/** Adds a document to a meeting, for the service to draw on. */
export function UploadAttachmentDialog({ open, onClose, ...form }: UploadProps) {
  return (
    <Frame open={open} title="Upload Attachment" onClose={onClose}>
      {open && <UploadForm onClose={onClose} {...form} />}
    </Frame>
  );
}

function UploadForm({ onClose, onUpload, onMissingFile }: Omit<UploadProps, 'open'>) {
  const [file, setFile] = useState<File>();
  const [isReady, setIsReady] = useState(false);
  const [isUploading, setIsUploading] = useState(false);

  const add = async () => {
    if (!file) return onMissingFile();
    setIsUploading(true);
    try {
      await onUpload(file);
      onClose();
    } catch {
      // The member was told; the file is kept for another try.
      setIsUploading(false);
    }
  };
  return (
    <>
      <DialogContent sx={{ display: 'grid', gap: 2, maxWidth: 640 }}>
        <Typography sx={{ color: 'text.secondary' }}>
          Upload relevant candidate documents like their resume, cover letter or job description to enrich the
          meeting context. Noterra will use this content to improve summaries and create a dedicated Notes
          category.
          <br />
          Don't worry, these documents are not sent to your ATS to avoid duplicates.
        </Typography>
        <FileDropzone isUploaded={isReady} setIsUploaded={setIsReady} onFileSelected={setFile} />
      </DialogContent>
      {isReady && (
        <DialogActions>
          <Button variant="outlined" color="grey" size="small" onClick={onClose}>
            Cancel
          </Button>
          <Button
            variant="contained"
            size="small"
            disabled={isUploading}
            startIcon={isUploading && spinner}
            onClick={add}
          >
            Add
          </Button>
        </DialogActions>
      )}
    </>
  );
}

interface DeleteProps {
  open: boolean;
  attachment: { $id: string; filename: string };
  isDeleteAttachmentPending: boolean;
  /** Receives the attachment's id. */
  onRemoveAttachment: (attachmentId: string) => void;
  onClose: () => void;
}

export function DeleteAttachmentDialog({
  open,
  attachment,
  isDeleteAttachmentPending,
  onRemoveAttachment,
  onClose,
}: DeleteProps) {
  return (
    <Frame open={open} title="Remove Attachment" onClose={onClose} isPersistent>
      <DialogContent>
        <Typography sx={{ color: 'text.secondary' }}>
          Are you sure you want to remove this attachment?
        </Typography>
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" color="grey" size="small" onClick={onClose}>
          Cancel
        </Button>
        <Button
          variant="contained"
          color="error"
          size="small"
          disabled={isDeleteAttachmentPending}
          startIcon={isDeleteAttachmentPending && spinner}
          onClick={() => onRemoveAttachment(attachment.$id)}
        >
          Remove
        </Button>
      </DialogActions>
    </Frame>
  );
}
