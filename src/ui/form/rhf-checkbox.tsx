import { FormControlLabel, type FormControlLabelProps } from '@mui/material';
import { useController } from 'react-hook-form';
import { StyledCheckBox } from './field-styles.tsx';

type Props = Omit<FormControlLabelProps, 'name' | 'control'> & { name: string };

export function RHFCheckbox({ name, ...props }: Props) {
  const { field } = useController({ name });
  return (
    <FormControlLabel {...props} control={<StyledCheckBox {...field} checked={Boolean(field.value)} />} />
  );
}
