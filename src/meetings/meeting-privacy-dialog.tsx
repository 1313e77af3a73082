import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import IconButton from '@mui/material/IconButton';
import Typography from '@mui/material/Typography';
import { type Ref, useId } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { ErrorBox } from '../ui/error-box.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { StyledDialog } from '../ui/styled-dialog.tsx';

interface Props {
  ref?: Ref<HTMLDivElement>;
  onClose: () => void;
  /** What the change means. */
  dialogContent: string;
  /** The meeting's current privacy. */
  isPrivate: boolean;
  isPrivacySettingLoading: boolean;
  /** The text of the last failed change. */
  privacyErrorCode?: string;
  /** Sends the opposite privacy. */
  onPrivacyToggle: () => void;
}

/** Explains a change of who can see a meeting before it is made. */
export function SettingMeetingPrivateDialog({
  ref,
  onClose,
  dialogContent,
  isPrivate,
  isPrivacySettingLoading,
  privacyErrorCode,
  onPrivacyToggle,
}: Props) {
  const titleId = useId();
  return (
    <StyledDialog ref={ref} open onClose={onClose} aria-labelledby={titleId}>
      <DialogTitle id={titleId}>You're changing who can see this meeting</DialogTitle>
      <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 12, top: 12 }}>
        <AppIcon icon="mdi:close" />
      </IconButton>
      <DialogContent sx={{ maxWidth: 640 }}>
        <Typography sx={{ mb: 2 }}>
          Just a heads-up before we update this meeting's privacy setting.
        </Typography>
        <Typography sx={{ color: 'text.secondary' }}>{dialogContent}</Typography>
        {privacyErrorCode && <ErrorBox privacyErrorCode={privacyErrorCode} />}
      </DialogContent>
      <DialogActions>
        <Button variant="outlined" color="grey" size="small" onClick={onClose}>
          Cancel
        </Button>
        <LoadingButton
          variant="contained"
          size="small"
          loading={isPrivacySettingLoading}
          disabled={isPrivacySettingLoading}
          onClick={onPrivacyToggle}
          sx={{ textTransform: 'none' }}
        >
          {isPrivate ? 'Make this meeting Non-Private' : 'Make this Meeting Private'}
        </LoadingButton>
      </DialogActions>
    </StyledDialog>
  );
}
