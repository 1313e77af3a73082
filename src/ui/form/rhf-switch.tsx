import { Switch, type SwitchProps } from '@mui/material';
import { useController } from 'react-hook-form';

type Props = Omit<SwitchProps, 'name' | 'checked'> & { name: string };

export function RHFSwitch({ name, onChange, 'aria-label': label, ...props }: Props) {
  const { field } = useController({ name });
  return (
    <Switch
      size="small"
      {...props}
      slotProps={{ input: { 'aria-label': label, ref: field.ref }, ...props.slotProps }}
      name={name}
      checked={Boolean(field.value)}
      onBlur={field.onBlur}
      onChange={(event, checked) => {
        field.onChange(checked);
        onChange?.(event, checked);
      }}
    />
  );
}
