import { Box, Button, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useDropzone } from 'react-dropzone';
import { AppIcon } from '../ui/app-icon.tsx';
import { isTooLarge } from '../ui/chosen-file.ts';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { ChosenFile, UploadInvitation, useSimulatedProgress } from '../ui/file-dropzone.tsx';
import { GreetingPlayer } from './greeting-player.tsx';
import { type GreetingOwner, useSetVoicemailGreeting } from './voicemail-greetings.ts';

function findProblem(file: File): string | undefined {
  if (file.type !== 'audio/mpeg' && !file.name.toLowerCase().endsWith('.mp3'))
    return 'Please upload an MP3 file';
  return isTooLarge(file) ? 'File size must be less than 25MB' : undefined;
}

interface Props {
  owner: GreetingOwner;
  onClose: () => void;
}

/** Dialog that takes an MP3 file as the member's greeting, and plays it before it is stored. */
export function UploadVoicemailGreeting({ owner, onClose }: Props) {
  const { mutate, errorText } = useSetVoicemailGreeting();
  const [file, setFile] = useState<File>();
  const [problem, setProblem] = useState<string>();
  const [isReady, setIsReady] = useState(false);
  const { progress, start, reset } = useSimulatedProgress(setIsReady);
  const remove = () => {
    reset();
    setFile(undefined);
  };
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    noClick: file !== undefined,
    noKeyboard: file !== undefined,
    noPaste: true,
    onDrop: ([chosen]) => {
      if (!chosen) return;
      const found = findProblem(chosen);
      setProblem(found);
      if (found) return remove();
      setFile(chosen);
      start();
    },
  });
  return (
    <DialogFrame
      title="Upload Voicemail Greeting"
      onClose={onClose}
      submitLabel={isReady && 'Save'}
      onSubmit={() => file && mutate({ ...owner, file }, { onSuccess: onClose })}
      error={problem ?? errorText}
      aside={
        isReady && (
          <Button size="small" color="grey" onClick={open}>
            Upload New File
          </Button>
        )
      }
    >
      <Typography sx={{ mb: 2, color: 'text.secondary' }}>
        Upload a short voicemail greeting (max 30 seconds). This message will play for callers when you're
        unable to answer your Noterra number.
      </Typography>
      <Box
        {...getRootProps({ role: file ? 'group' : 'button', 'aria-label': 'Upload a greeting' })}
        sx={{
          p: 3,
          border: '1px dashed',
          borderColor: isDragActive ? 'primary.main' : 'grey.400',
          borderRadius: 1,
          bgcolor: isDragActive ? 'action.hover' : undefined,
          cursor: file ? 'default' : 'pointer',
        }}
      >
        <input {...getInputProps({ 'aria-label': 'Greeting', accept: 'audio/mpeg,.mp3' })} />
        {!file && (
          <Stack sx={{ alignItems: 'center', gap: 1 }}>
            <AppIcon icon="mdi:cloud-upload-outline" width={40} height={40} sx={{ color: 'primary.main' }} />
            <UploadInvitation accepted="MP3 files only (max. 25mb)" />
          </Stack>
        )}
        {file && !isReady && (
          <Stack sx={{ alignItems: 'center', gap: 1 }}>
            <ChosenFile file={file} progress={progress} onRemove={remove} />
          </Stack>
        )}
        {file && isReady && <GreetingPlayer file={file} />}
      </Box>
    </DialogFrame>
  );
}
