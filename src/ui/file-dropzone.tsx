import { Box, IconButton, LinearProgress, Stack, Typography } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { type FileRejection, useDropzone } from 'react-dropzone';
import { useAlertContext } from './alerts.tsx';
import { AppIcon } from './app-icon.tsx';
import {
  MAX_FILE_SIZE_MB,
  MB,
  READABLE_NAMES,
  READABLE_NOTE,
  READABLE_TYPES,
  TOO_LARGE,
} from './chosen-file.ts';
import { ErrorBox } from './error-box.tsx';

const KB = 1024;

export function formatFileSize(bytes: number): string {
  if (bytes >= MB) return `${(bytes / MB).toFixed(2)} MB`;
  if (bytes >= KB) return `${(bytes / KB).toFixed(1)} KB`;
  return `${bytes} bytes`;
}

const reasonFor = ({ errors: [error] }: FileRejection) =>
  error?.code === 'too-many-files'
    ? 'please choose one file at a time.'
    : `only ${READABLE_NAMES} files can be read.`;

/** Progress that counts to 100 within a second and then reports the file as ready. */
export function useSimulatedProgress(setIsUploaded: (isUploaded: boolean) => void) {
  const [progress, setProgress] = useState(0);
  const timer = useRef<ReturnType<typeof setInterval>>(undefined);
  useEffect(() => () => clearInterval(timer.current), []);

  const reset = () => {
    clearInterval(timer.current);
    setProgress(0);
    setIsUploaded(false);
  };
  const start = () => {
    reset();
    let reached = 0;
    timer.current = setInterval(() => {
      if (reached === 100) {
        clearInterval(timer.current);
        setIsUploaded(true);
      } else {
        reached += 10;
        setProgress(reached);
      }
    }, 100);
  };
  return { progress, start, reset };
}

interface FileDropzoneProps {
  /** Whether the chosen file is ready. */
  isUploaded: boolean;
  setIsUploaded: (isUploaded: boolean) => void;
  /** Called at once with each accepted file. */
  onFileSelected: (file: File) => void;
}

/** Area that takes one document by click or drop. The caller uploads it. */
export function FileDropzone({ isUploaded, setIsUploaded, onFileSelected }: FileDropzoneProps) {
  const { showAlert } = useAlertContext();
  const [file, setFile] = useState<File>();
  const [isTooLarge, setIsTooLarge] = useState(false);
  const { progress, start, reset } = useSimulatedProgress(setIsUploaded);

  /** Takes a file. If one of several is refused, none is taken, since it isn't clear which one was meant. */
  const choose = ([accepted]: File[], [refused]: FileRejection[]) => {
    if (refused?.errors[0]?.code === 'file-too-large') setIsTooLarge(true);
    else if (refused) showAlert(`File Rejected: ${reasonFor(refused)}`, 'error');
    else if (accepted) {
      setIsTooLarge(false);
      setFile(accepted);
      onFileSelected(accepted);
      start();
    }
  };
  const remove = () => {
    setFile(undefined);
    reset();
  };

  const { getRootProps, getInputProps, isDragActive } = useDropzone({
    accept: READABLE_TYPES,
    maxSize: MAX_FILE_SIZE_MB * MB,
    multiple: false,
    noClick: Boolean(file),
    noKeyboard: Boolean(file),
    noPaste: true,
    onDrop: choose,
  });
  const isBusy = isDragActive || (progress > 0 && progress < 100);

  return (
    <div>
      <Stack
        {...getRootProps({ role: file ? 'group' : 'button', 'aria-label': 'Upload a document' })}
        sx={{
          alignItems: 'center',
          gap: 1,
          p: 3,
          border: isBusy ? '1px solid' : '1px dashed',
          borderColor: isBusy ? 'primary.main' : 'grey.400',
          borderRadius: 1,
          cursor: file ? 'default' : 'pointer',
        }}
      >
        <input {...getInputProps({ 'aria-label': 'Document' })} />
        <AppIcon icon="mdi:cloud-upload-outline" width={40} height={40} sx={{ color: 'primary.main' }} />
        {file ? (
          <ChosenFile
            file={file}
            progress={isUploaded ? undefined : progress}
            onRemove={isUploaded ? remove : undefined}
          />
        ) : (
          <UploadInvitation accepted={READABLE_NOTE} />
        )}
      </Stack>
      {isTooLarge && <ErrorBox privacyErrorCode={TOO_LARGE} />}
    </div>
  );
}

export const UploadInvitation = ({ accepted }: { accepted: string }) => (
  <>
    <Typography variant="body2">
      <Box component="span" sx={{ color: 'primary.main', fontWeight: 600 }}>
        Click to Upload
      </Box>{' '}
      or drag and drop
    </Typography>
    <Typography variant="caption" color="textSecondary">
      {accepted}
    </Typography>
  </>
);

interface ChosenFileProps {
  file: File;
  /** Percent; undefined once the file is ready. */
  progress?: number;
  /** Removes the file; absent while that isn't possible. */
  onRemove?: () => void;
}

export function ChosenFile({ file, progress, onRemove }: ChosenFileProps) {
  const isReady = progress === undefined;
  return (
    <>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1, maxWidth: '100%' }}>
        {isReady ? <AppIcon icon="mdi:paperclip" /> : <AppIcon icon="line-md:uploading-loop" />}
        <Typography
          variant="body2"
          noWrap
          title={file.name}
          sx={{ maxWidth: 280, color: 'primary.main', fontWeight: 600 }}
        >
          {file.name}
        </Typography>
        <span aria-hidden>•</span>
        <Typography variant="body2" noWrap sx={{ flexShrink: 0 }}>
          {formatFileSize(file.size)}
        </Typography>
        {onRemove && (
          <IconButton size="small" color="error" aria-label="Remove file" onClick={onRemove}>
            <AppIcon icon="mdi:delete-outline" />
          </IconButton>
        )}
      </Stack>
      {!isReady && (
        <Stack direction="row" sx={{ alignItems: 'center', gap: 1, width: '100%', maxWidth: 360 }}>
          <LinearProgress
            variant="determinate"
            value={progress}
            aria-label="Progress"
            sx={{ flex: 1, height: 8, borderRadius: 1 }}
          />
          <Typography variant="body2">{progress}%</Typography>
        </Stack>
      )}
    </>
  );
}
