import { Button, Divider, Stack, Typography } from '@mui/material';
import { Modal } from '../ui/modal.tsx';

/** Message that the service was replaced. The only way on is the reload. */
export function VersionModal({ open, onReload }: { open: boolean; onReload: () => void }) {
  return (
    <Modal id="version" open={open}>
      <Typography id="version-modal-title" variant="h3" component="h2">
        Version Update
      </Typography>
      <Typography id="version-modal-description" sx={{ mt: 1 }}>
        The version of the application has changed. Please reload the page to apply the changes.
      </Typography>
      <Divider sx={{ my: 2 }} />
      <Stack direction="row" sx={{ justifyContent: 'flex-end' }}>
        <Button id="version-modal-reload-button" size="small" variant="contained" onClick={onReload}>
          Reload
        </Button>
      </Stack>
    </Modal>
  );
}
