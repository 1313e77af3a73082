import { CircularProgress, Stack, Switch } from '@mui/material';

interface Props {
  label: string;
  checked: boolean;
  /** The new value while it is being saved; if that fails, `checked` shows again. */
  saving?: boolean;
  disabled?: boolean;
  /** Also called while another value is being saved, which the next one follows. */
  onChange: (checked: boolean) => void;
}

/** Switch for a setting that the service stores. */
export function SavingSwitch({ label, checked, saving, disabled, onChange }: Props) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', gap: 1 }}>
      {saving !== undefined && <CircularProgress size={16} aria-label="Saving" />}
      <Switch
        checked={saving ?? checked}
        disabled={disabled}
        onChange={(_, next) => onChange(next)}
        slotProps={{ input: { 'aria-label': label } }}
      />
    </Stack>
  );
}
