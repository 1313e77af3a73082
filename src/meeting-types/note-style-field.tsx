import { ToggleButton } from '@mui/material';
import { AppIcon } from '../ui/app-icon.tsx';
import { FieldLabel } from '../ui/form/field-label.tsx';
import { RHFToggleButtonGroup } from '../ui/form/rhf-toggle-button-group.tsx';
import { DETAIL_BUTTONS } from './note-category.ts';

/** Choice of a note category's style. Pressing the chosen style again clears it. */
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
