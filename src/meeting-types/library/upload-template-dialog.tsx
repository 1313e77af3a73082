import { Box, LinearProgress, Link, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useDropzone } from 'react-dropzone';
import { AppIcon } from '../../ui/app-icon.tsx';
import { isTooLarge, OFFERED_FILES, READABLE_NOTE, TOO_LARGE } from '../../ui/chosen-file.ts';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import type { TrainingData } from '../content-library.ts';
import { useGenerateDocumentTemplateFromPDF } from './template-upload.ts';

interface Props {
  teamId: string;
  onUpload: (template: TrainingData['documentTemplates'][number]) => void;
  onClose: () => void;
}

/** Dialog that makes a follow-up template from an uploaded document. */
export function UploadTemplateDialog({ teamId, onUpload, onClose }: Props) {
  const { mutate, isPending, variables, errorText } = useGenerateDocumentTemplateFromPDF();
  const [percent, setPercent] = useState(0);
  const [refusal, setRefusal] = useState<string>();

  const send = (file: File) => {
    setRefusal(isTooLarge(file) ? TOO_LARGE : undefined);
    if (isTooLarge(file)) return;
    setPercent(0);
    void mutate({ teamId, file, onProgress: setPercent }, { onSuccess: onUpload });
  };
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    multiple: false,
    noClick: true,
    noKeyboard: true,
    noPaste: true,
    disabled: isPending,
    onDrop: ([file]) => file && send(file),
  });
  return (
    <DialogFrame
      title="Upload Template"
      isPersistent
      dividers
      isPending={isPending}
      onClose={onClose}
      error={refusal ?? (isPending ? undefined : errorText)}
    >
      <Stack
        {...getRootProps()}
        sx={{
          alignItems: 'center',
          gap: 1,
          p: 3,
          border: '1px dashed',
          borderColor: isDragActive ? 'primary.main' : 'grey.400',
          borderRadius: 1,
          textAlign: 'center',
        }}
      >
        <input {...getInputProps({ 'aria-label': 'Document', accept: OFFERED_FILES })} />
        {isPending ? (
          <UploadProgressBar name={variables?.file.name ?? ''} percent={percent} />
        ) : (
          <>
            <AppIcon icon="mdi:cloud-upload-outline" width={56} height={56} sx={{ color: 'grey.400' }} />
            <Typography>
              <Link component="button" type="button" onClick={open} sx={{ fontWeight: 600 }}>
                Click to upload
              </Link>{' '}
              or drag and drop
            </Typography>
            <Typography variant="body2" color="textSecondary">
              {READABLE_NOTE}
            </Typography>
          </>
        )}
      </Stack>
    </DialogFrame>
  );
}

function UploadProgressBar({ name, percent }: { name: string; percent: number }) {
  const done = Math.min(percent, 100);
  return (
    <Box sx={{ width: '100%' }}>
      <AppIcon icon="line-md:uploading-loop" width={40} height={40} sx={{ color: 'primary.main' }} />
      <Typography sx={{ my: 1, color: 'primary.main', fontWeight: 600, overflowWrap: 'anywhere' }}>
        Generating Template from "{name}"
      </Typography>
      <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
        <LinearProgress
          variant="determinate"
          value={done}
          aria-label="Progress"
          sx={{ flexGrow: 1, height: 8, borderRadius: 1 }}
        />
        <Typography variant="body2">{done < 100 ? `${done}%` : 'Finalizing…'}</Typography>
      </Stack>
    </Box>
  );
}
