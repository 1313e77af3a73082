import { Alert, AlertTitle, Snackbar } from '@mui/material';
import { AppIcon } from '../../ui/app-icon.tsx';
import { CloseButton } from '../../ui/close-button.tsx';

const HIDE_AFTER_MS = 5000;

/** Message about the numbers just claimed; it closes by itself. */
export const PurchasedNote = ({ count, onClose }: { count: number; onClose: () => void }) => (
  <Snackbar
    open
    autoHideDuration={HIDE_AFTER_MS}
    onClose={onClose}
    anchorOrigin={{ vertical: 'bottom', horizontal: 'center' }}
  >
    <Alert
      icon={<AppIcon icon="mdi:check-circle" />}
      action={<CloseButton size="small" onClick={onClose} sx={{ color: '#59B62A' }} />}
      sx={{
        maxWidth: 800,
        borderRadius: 1,
        border: '1px solid #A3E283',
        backgroundColor: '#E0F5D6',
        '& .MuiAlert-icon': { color: '#43841F' },
        '& .MuiAlert-message': { display: 'block', color: '#318500' },
      }}
    >
      <AlertTitle sx={{ fontWeight: 700, color: '#326317' }}>Numbers Purchased Successfully</AlertTitle>
      You've added {count} new phone numbers. Assign them to your team members to start using them right away
    </Alert>
  </Snackbar>
);
