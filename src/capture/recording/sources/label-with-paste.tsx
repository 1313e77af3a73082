import { Button, Stack, Typography } from '@mui/material';
import { useAlertContext } from '../../../ui/alerts.tsx';
import { AppIcon } from '../../../ui/app-icon.tsx';
import { Logger } from '../../../ui/logger.ts';

interface Props {
  label: string;
  htmlFor: string;
  onPaste: (text: string) => void;
}

/** A field's label with a button that puts the clipboard's text into the field. */
export function LabelWithPaste({ label, htmlFor, onPaste }: Props) {
  const { showAlert } = useAlertContext();
  const paste = async () => {
    try {
      onPaste(await navigator.clipboard.readText());
    } catch (error) {
      Logger.error(error);
      if (error instanceof DOMException) {
        showAlert('Failed to read clipboard contents. Please try again or paste manually.', 'error');
      }
    }
  };
  return (
    <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'space-between', mb: 0.5 }}>
      <Typography component="label" htmlFor={htmlFor} sx={{ fontWeight: 600 }}>
        {label}
      </Typography>
      <Button
        size="small"
        color="grey"
        startIcon={<AppIcon icon="mdi:content-paste" fontSize="small" />}
        onClick={paste}
        sx={{ flexShrink: 0, px: 1 }}
      >
        Paste from Clipboard
      </Button>
    </Stack>
  );
}
