import { Alert, IconButton } from '@mui/material';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';

interface Props {
  readOnly: boolean;
  /** Whether the linked record no longer exists. */
  isRecordGone: boolean;
  /** Whether the notes are being pushed again. */
  isRetrying: boolean;
  onRetry: () => void;
  onClose: () => void;
}

/** Banner over the page while the latest push of the notes has failed. */
export function ErrorRetryBanner({ readOnly, isRecordGone, isRetrying, onRetry, onClose }: Props) {
  return (
    <Alert
      severity="error"
      icon={<AppIcon icon="mdi:alert-circle" />}
      action={
        <>
          <ReadOnlyTooltip readOnly={readOnly}>
            <SteadyButton
              size="small"
              color="error"
              startIcon={<AppIcon icon="mdi:refresh" fontSize="small" />}
              disabled={readOnly || isRetrying}
              onClick={onRetry}
            >
              Try Again
            </SteadyButton>
          </ReadOnlyTooltip>
          <IconButton size="small" aria-label="close" onClick={onClose}>
            <AppIcon icon="mdi:close" />
          </IconButton>
        </>
      }
      sx={{
        position: 'fixed',
        // Below dialogs, whose buttons it would otherwise cover on a phone.
        zIndex: 'appBar',
        bottom: 24,
        left: '50%',
        transform: 'translateX(-50%)',
        width: 'max-content',
        maxWidth: 'calc(100vw - 32px)',
        alignItems: 'center',
        boxShadow: 8,
      }}
    >
      {isRecordGone
        ? 'We could not push the notes: the linked record is gone. Please link another one'
        : 'We could not push the notes, kindly try again'}
    </Alert>
  );
}
