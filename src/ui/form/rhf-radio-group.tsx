import { Box, FormControlLabel, Radio, RadioGroup, type RadioGroupProps } from '@mui/material';
import type { ReactNode } from 'react';
import { useController } from 'react-hook-form';
import type { SelectOption } from '../select-option.ts';

interface RadioOption extends SelectOption {
  disabled?: boolean;
}

type Props<Option extends RadioOption> = Omit<RadioGroupProps, 'name' | 'value'> & {
  name: string;
  options: Option[];
  renderOptionEndAdorment?: (option: Option) => ReactNode;
};

export function RHFRadioGroup<Option extends RadioOption>({
  name,
  options,
  renderOptionEndAdorment,
  onChange,
  ...props
}: Props<Option>) {
  const { field } = useController({ name });
  return (
    <RadioGroup
      {...props}
      {...field}
      value={field.value ?? ''}
      onChange={(event, value) => {
        field.onChange(value);
        onChange?.(event, value);
      }}
    >
      {options.map((option) => (
        <Box
          key={option.value}
          sx={{ display: 'flex', alignItems: 'center', justifyContent: 'space-between' }}
        >
          <FormControlLabel
            value={option.value}
            label={option.label}
            disabled={option.disabled}
            control={<Radio />}
          />
          {renderOptionEndAdorment?.(option)}
        </Box>
      ))}
    </RadioGroup>
  );
}
