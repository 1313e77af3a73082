import { ToggleButton } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { FieldLabel } from '../ui/form/field-label.tsx';
import { RHFToggleButtonGroup } from '../ui/form/rhf-toggle-button-group.tsx';
import { DETAIL_BUTTONS } from './meeting-types.ts';

/** How the notes of a category are written; pressing the chosen style again takes it back. */
export function NoteStyleField({ name, disabled }: { name: string; disabled: boolean }) {
  return (
    <div>
      <FieldLabel>Note Style</FieldLabel>
      <RHFToggleButtonGroup name={name} aria-label="Note Style" size="large" fullWidth disabled={disabled}>
        {DETAIL_BUTTONS.map(({ value, label, icon }) => (
          <ToggleButton key={value} value={value} sx={{ gap: 1 }}>
            <AppIcon icon={icon} />
            {label}
          </ToggleButton>
        ))}
      </RHFToggleButtonGroup>
    </div>
  );
}
