import type { ReactNode } from 'react';
import { useController } from 'react-hook-form';
import { MultiSelectField } from '../menus/option-menu.tsx';
import type { SelectOption } from '../select-option.ts';

interface Props<Option extends SelectOption> {
  name: string;
  label: string;
  options: Option[];
  all?: boolean;
  renderOptionEndAdornment?: (option: Option) => ReactNode;
}

/** Form field for several choices from a menu. */
export function RHFMultiSelectField<Option extends SelectOption>({ name, ...props }: Props<Option>) {
  const { field } = useController({ name });
  return (
    <MultiSelectField
      {...props}
      value={field.value ?? []}
      onSelect={(selected) => field.onChange(selected.map(({ value }) => value))}
    />
  );
}
