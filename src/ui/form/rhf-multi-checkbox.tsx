import { FormControlLabel, type FormControlLabelProps, FormGroup } from '@mui/material';
import { useController } from 'react-hook-form';
import type { SelectOption } from '../select-option.ts';
import { StyledCheckBox } from './field-styles.tsx';

type Props = Omit<FormControlLabelProps, 'name' | 'control' | 'label'> & {
  name: string;
  options: SelectOption<unknown>[];
};

export function RHFMultiCheckbox({ name, options, ...props }: Props) {
  const { field } = useController({ name });
  const ticked: unknown[] = field.value ?? [];
  const toggle = (value: unknown) =>
    field.onChange(ticked.includes(value) ? ticked.filter((one) => one !== value) : [...ticked, value]);

  return (
    <FormGroup>
      {options.map(({ label, value }) => (
        <FormControlLabel
          key={String(value)}
          {...props}
          label={label}
          control={
            <StyledCheckBox
              name={name}
              checked={ticked.includes(value)}
              onChange={() => toggle(value)}
              onBlur={field.onBlur}
            />
          }
        />
      ))}
    </FormGroup>
  );
}
