import { ToggleButtonGroup, type ToggleButtonGroupProps } from '@mui/material';
import { useController } from 'react-hook-form';

type Props = Omit<ToggleButtonGroupProps, 'exclusive' | 'value' | 'onChange'> & {
  name: string;
  /** Called when the form has the new value; null if the selected button was pressed again. */
  onChange?: (value: unknown) => void;
};

/** Form field with buttons for one choice; pressing the selected one again clears the field. */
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
