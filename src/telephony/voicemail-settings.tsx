import { Box, Button, IconButton, Stack, Typography } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import { useAddressRenewal, useMediaSource } from '../media/address-renewal.ts';
import { MediaProvider, useMediaContext, usePlayerState } from '../media/media-context.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { formatFileSize } from '../ui/file-dropzone.tsx';
import { NotRead } from '../ui/not-loaded.tsx';
import { SteadyIconButton } from '../ui/steady-button.tsx';
import { RecordVoicemailGreeting } from './record-voicemail-greeting.tsx';
import { UploadVoicemailGreeting } from './upload-voicemail-greeting.tsx';
import {
  type GreetingOwner,
  getFileExtension,
  useDeleteVoicemailGreeting,
  useGetVoicemailGreeting,
  useGetVoicemailGreetingAudioUrl,
} from './voicemail-greetings.ts';

/** Settings for the greeting that callers hear when the member doesn't answer. */
export function VoicemailSettings({ teamId }: { teamId: string }) {
  const { account } = useAccountContext();
  const { hasScope, isLoading } = usePermissions();
  const { data: path, isLoadingError, refetch } = useGetVoicemailGreeting(teamId, account?.$id);
  const [dialog, setDialog] = useState<'upload' | 'record'>();
  const isReadOnly = !isLoading && !hasScope('settings:member.edit');
  const disabled = isLoading || isReadOnly;
  const owner = account && { teamId, accountId: account.$id };
  const close = () => setDialog(undefined);
  return (
    <Stack sx={{ gap: 1.5, alignItems: 'flex-start' }}>
      {isLoadingError && <NotRead onRetry={refetch} />}
      {owner && path && (
        <MediaProvider key={path}>
          <CurrentVoicemailGreeting owner={owner} path={path} disabled={disabled} />
        </MediaProvider>
      )}
      <ReadOnlyTooltip readOnly={isReadOnly}>
        <Stack direction="row" sx={{ gap: 1 }}>
          <Button
            size="small"
            variant="outlined"
            color="grey"
            disabled={disabled}
            startIcon={<AppIcon icon="material-symbols:upload" />}
            onClick={() => setDialog('upload')}
          >
            Upload
          </Button>
          <Button
            size="small"
            variant="outlined"
            color="grey"
            disabled={disabled}
            startIcon={<AppIcon icon="mdi:microphone" />}
            onClick={() => setDialog('record')}
          >
            Record
          </Button>
        </Stack>
      </ReadOnlyTooltip>
      {owner && dialog === 'upload' && <UploadVoicemailGreeting owner={owner} onClose={close} />}
      {owner && dialog === 'record' && <RecordVoicemailGreeting owner={owner} onClose={close} />}
    </Stack>
  );
}

/** "0 KB", "512 bytes", "1.5 KB" or "3.34 MB". */
function formatGreetingSize(bytes = 0): string {
  return bytes === 0 ? '0 KB' : formatFileSize(bytes);
}

interface CurrentProps {
  owner: GreetingOwner;
  path: string;
  disabled: boolean;
}

function CurrentVoicemailGreeting({ owner, path, disabled }: CurrentProps) {
  const player = useMediaContext();
  const isPlaying = usePlayerState((state) => state.isPlaying);
  const query = useGetVoicemailGreetingAudioUrl(owner, path);
  const { data: audio } = query;
  const renewAddress = useAddressRenewal(query);
  const { mutate, isPending } = useDeleteVoicemailGreeting();
  const [isRemoving, setIsRemoving] = useState(false);
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1, maxWidth: '100%' }}>
      {audio && <GreetingSound address={audio.url} onUnreadable={renewAddress} />}
      <AppIcon icon="mdi:paperclip" fontSize="small" />
      <Typography noWrap>My Voicemail.{getFileExtension(path)}</Typography>
      <Box component="span" sx={{ display: { xs: 'none', sm: 'inline' }, color: 'text.secondary' }}>
        • {formatGreetingSize(audio?.size)}
      </Box>
      <IconButton aria-label={isPlaying ? 'pause' : 'play'} disabled={!audio} onClick={player.toggle}>
        <AppIcon icon={isPlaying ? 'material-symbols:pause' : 'material-symbols:play-arrow'} />
      </IconButton>
      {isPlaying && (
        <>
          <Typography variant="body2">Playing</Typography>
          <AppIcon icon="line-md:loading-loop" fontSize="small" />
        </>
      )}
      <SteadyIconButton
        color="error"
        aria-label="delete"
        disabled={disabled || isPending}
        onClick={() => setIsRemoving(true)}
      >
        <AppIcon icon="mdi:delete-outline" />
      </SteadyIconButton>
      {isRemoving && (
        <RemoveVoicemailGreetingModal onClose={() => setIsRemoving(false)} onConfirm={() => mutate(owner)} />
      )}
    </Stack>
  );
}

function GreetingSound({ address, onUnreadable }: { address: string; onUnreadable: () => void }) {
  const { attach } = useMediaContext();
  const source = useMediaSource(address, onUnreadable);
  return <audio key={source.crossOrigin} {...source} ref={attach} />;
}

interface RemoveProps {
  onClose: () => void;
  onConfirm: () => void;
}

function RemoveVoicemailGreetingModal({ onClose, onConfirm }: RemoveProps) {
  const remove = () => {
    onConfirm();
    onClose();
  };
  return (
    <DialogFrame
      danger
      width={545}
      title="Remove Personalized Voicemail Greeting?"
      onClose={onClose}
      submitLabel="Remove"
      onSubmit={remove}
    >
      <Typography>
        If you remove this greeting, callers will no longer hear your personalized message. Instead, they’ll
        hear the system default message until you record or upload a new one
      </Typography>
    </DialogFrame>
  );
}
