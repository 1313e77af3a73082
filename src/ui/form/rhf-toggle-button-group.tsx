import { ToggleButtonGroup, type ToggleButtonGroupProps } from '@mui/material';
import { useController } from 'react-hook-form';

type Props = Omit<ToggleButtonGroupProps, 'exclusive' | 'value' | 'onChange'> & {
  name: string;
  /** Called after the form has the new value; null when the selected button was pressed again. */
  onChange?: (value: unknown) => void;
};

/** Buttons of which one can be chosen; pressing it again leaves the field without a value. */
export function RHFToggleButtonGroup({ name, onChange, ...group }: Props) {
  const { field } = useController({ name });
  return (
    <ToggleButtonGroup
      {...group}
      exclusive
      value={field.value ?? null}
      onChange={(_, value) => {
        field.onChange(value);
        onChange?.(value);
      }}
    />
  );
}
