import { Box } from '@mui/material';
import { useController } from 'react-hook-form';
import { FieldLabel } from '../ui/form/field-label.tsx';
import { RHFTextField } from '../ui/form/rhf-text-field.tsx';
import { isHexColor, toLongCode } from './branding-tables.ts';

interface Props {
  name: string;
  label: string;
  placeholder: string;
}

/** Input for a colour code, with the system's colour picker beside it. */
export function ColorField({ name, label, placeholder }: Props) {
  const { field } = useController({ name });
  const isValid = !field.value || isHexColor(field.value);
  return (
    <Box>
      <FieldLabel htmlFor={name}>{label}</FieldLabel>
      <Box sx={{ display: 'flex', alignItems: 'flex-start', gap: 1 }}>
        <RHFTextField
          id={name}
          name={name}
          size="small"
          placeholder={placeholder}
          error={!isValid}
          helperText={isValid ? undefined : 'Please enter a valid hex code'}
        />
        <Box
          component="input"
          type="color"
          aria-label={`Pick: ${label}`}
          // The picker understands long codes only.
          value={isHexColor(field.value) ? toLongCode(field.value) : '#ffffff'}
          onChange={field.onChange}
          sx={{
            flexShrink: 0,
            width: 40,
            height: 40,
            p: 0.5,
            border: 1,
            borderColor: 'divider',
            borderRadius: 1,
            bgcolor: 'background.paper',
            cursor: 'pointer',
          }}
        />
      </Box>
    </Box>
  );
}
