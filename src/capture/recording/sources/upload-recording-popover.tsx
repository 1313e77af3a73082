import { Box, Button, IconButton, LinearProgress, Stack, Typography } from '@mui/material';
import { useEffect, useId, useRef, useState } from 'react';
import { formatErrorCode, formatErrorMessage } from '../../../core/api/error-texts.ts';
import { formatInterruption } from '../../../meetings/interruption-question.tsx';
import type { OtherTalking } from '../../../meetings/meeting-details.ts';
import { useAlertContext } from '../../../ui/alerts.tsx';
import { AppIcon } from '../../../ui/app-icon.tsx';
import { isStillThere } from '../../../ui/chosen-file.ts';
import { ContentPanel } from '../../../ui/content-panel.tsx';
import { Logger } from '../../../ui/logger.ts';
import { useNeededPage } from '../../../ui/typed-text/page-guard.ts';
import { useIsShown } from '../../../ui/use-is-shown.ts';
import type { UploadedFile } from '../held-state.ts';
import { formatFileError, isFileRefused } from '../microphone/upload-errors.ts';
import { findFileProblem } from '../upload-recording.ts';
import { PopoverForm, SourcePopover } from './source-popover.tsx';

const LARGEST_FILE = 256 * 1024 * 1024;

interface Props {
  /** The upload under way, until the meeting has ended with it. */
  upload?: UploadedFile;
  /**
   * Stores the file and ends the meeting, also for the colleagues with these accounts. Returns whether that has ended, and
   * rejects when the file isn't stored.
   */
  handleData: (file: File, interrupts: string[]) => Promise<boolean>;
  /** Colleagues who may be talking in the meeting. */
  talking: OtherTalking[];
  /** Whether the meeting has ended, so that its page closes with the upload. */
  hasEnded: boolean;
}

/** Form that uploads a recording made elsewhere and ends the meeting with it. */
export function UploadRecordingPopover({ upload, handleData, talking, hasEnded }: Props) {
  const { showAlert } = useAlertContext();
  const [isOpen, setIsOpen] = useState(false);
  const [file, setFile] = useState<File>();
  const [isMissing, setIsMissing] = useState(false);
  const [refusal, setRefusal] = useState<string>();
  const [isReading, setIsReading] = useState(false);
  const latest = useRef<File>(undefined);
  const isShown = useIsShown();
  const isClosing = useRef(false);
  useEffect(() => {
    isClosing.current = hasEnded;
  }, [hasEnded]);
  useNeededPage(file !== undefined);
  const isTooLarge = file !== undefined && file.size > LARGEST_FILE;
  const problem = isTooLarge ? `File "${file.name}" exceeds the 256MB limit.` : refusal;

  const choose = async (chosen?: File) => {
    latest.current = chosen;
    setFile(chosen);
    setIsMissing(false);
    setRefusal(undefined);
    setIsReading(chosen !== undefined);
    if (!chosen) return;
    // Without the code that reads files, the service finds out.
    const found = await findFileProblem(chosen).catch(Logger.error);
    if (latest.current !== chosen) return;
    setIsReading(false);
    if (found) setRefusal(formatErrorCode(found));
  };
  const close = () => {
    setIsOpen(false);
    // An upload goes on behind the closed popover, which can be opened again to give it up.
    if (!upload) choose(undefined);
  };
  const cancel = () => {
    upload?.cancel();
    setIsOpen(false);
    choose(undefined);
  };
  const submit = async () => {
    if (!file) return setIsMissing(true);
    try {
      const interrupts = talking.map(({ accountId }) => accountId);
      if (!(await handleData(file, interrupts))) return;
      setIsOpen(false);
      choose(undefined);
    } catch (error) {
      Logger.error('failed_to_upload_file', file, error);
      const isMoved = !(await isStillThere(file));
      const reason = isMoved
        ? formatErrorCode('file_moved')
        : isFileRefused(error) && formatErrorMessage(error);
      // A colleague who was quicker has ended the meeting, and with it this page.
      if (reason && isShown() && !isClosing.current) setRefusal(reason);
      else showAlert(reason ? `Unable to upload file. ${reason}` : formatFileError(error), 'error');
    }
  };
  return (
    <SourcePopover
      icon={upload ? 'line-md:uploading-loop' : 'material-symbols:upload'}
      label="Upload Recording"
      isCompact
      isFarRight
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={close}
      heading="Upload a Recording"
    >
      <ContentPanel color="info" sx={{ px: 2 }}>
        <Typography variant="body2">
          Uploading a file will immediately finish the meeting. {formatInterruption('end', talking)}
        </Typography>
      </ContentPanel>
      <PopoverForm
        onCancel={cancel}
        // At 100 % the meeting is being ended.
        canCancel={!upload || upload.progress < 1}
        submit={
          <Button
            variant="contained"
            size="small"
            disabled={upload !== undefined || isReading || Boolean(problem)}
            onClick={submit}
          >
            Upload and Finish
          </Button>
        }
      >
        <FileField
          name={file?.name ?? upload?.name}
          isMissing={isMissing}
          disabled={upload !== undefined}
          onChoose={choose}
        />
        {upload && <LinearProgressWithLabel value={upload.progress * 100} />}
        {problem && (
          <Typography role="alert" variant="body2" sx={{ mt: 1, color: 'error.dark' }}>
            {problem}
          </Typography>
        )}
      </PopoverForm>
    </SourcePopover>
  );
}

interface FileFieldProps {
  name?: string;
  isMissing: boolean;
  disabled: boolean;
  onChoose: (file: File) => void;
}

function FileField({ name, isMissing, disabled, onChoose }: FileFieldProps) {
  const labelId = useId();
  const input = useRef<HTMLInputElement>(null);
  const hint = isMissing ? 'A file is required*' : 'Upload an audio or video file....';
  return (
    <>
      <Typography id={labelId} sx={{ fontWeight: 600, mb: 0.5 }}>
        Upload Recording
      </Typography>
      <Stack
        direction="row"
        sx={{
          alignItems: 'center',
          justifyContent: 'space-between',
          gap: 1,
          pl: 2,
          py: 0.5,
          border: 1,
          borderColor: isMissing ? 'error.main' : 'greyBase.80',
          borderRadius: 1,
        }}
      >
        <Typography noWrap sx={{ color: isMissing ? 'error.main' : name ? undefined : 'text.secondary' }}>
          {name ?? hint}
        </Typography>
        <IconButton aria-label="Choose a file" disabled={disabled} onClick={() => input.current?.click()}>
          <AppIcon icon="material-symbols:upload" />
        </IconButton>
        <input
          ref={input}
          type="file"
          hidden
          accept="video/*, audio/*"
          aria-labelledby={labelId}
          onChange={({ target }) => {
            const [chosen] = target.files ?? [];
            if (chosen) onChoose(chosen);
            // An empty value lets the same file be chosen again.
            target.value = '';
          }}
        />
      </Stack>
    </>
  );
}

function LinearProgressWithLabel({ value }: { value: number }) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1, mt: 1 }}>
      <Box sx={{ flexGrow: 1 }}>
        <LinearProgress
          variant="determinate"
          value={value}
          aria-label="Progress"
          sx={{ height: 8, borderRadius: 4 }}
        />
      </Box>
      <Typography variant="body2" sx={{ minWidth: 35, color: 'text.secondary' }}>
        {Math.round(value)}%
      </Typography>
    </Stack>
  );
}
