import { Box, FormControl, FormHelperText, InputLabel, Select, type SelectProps } from '@mui/material';
import { type ReactNode, useId } from 'react';
import type { SelectOption } from '../select-option.ts';
import { useBoundField } from './bound-field.ts';
import { PlaceholderText } from './field-styles.tsx';

type Props = Omit<SelectProps<unknown>, 'name' | 'value' | 'renderValue' | 'variant'> & {
  name: string;
  placeholder?: string;
  /** Texts for the chosen values, and `label` for an empty field. */
  placeholderOptions?: { label: string; options: SelectOption<unknown>[] };
  visible?: boolean;
  menuProps?: SelectProps['MenuProps'];
  /** Renders the chosen values of a multiple select. */
  renderChips?: (selected: never[]) => ReactNode;
};

const isNone = (value: unknown) => value === undefined || value === null || value === '';

export function RHFSelect({
  name,
  label,
  placeholder,
  placeholderOptions,
  required,
  multiple,
  disabled,
  onChange,
  visible = true,
  menuProps,
  defaultValue,
  renderChips,
  ...props
}: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const labelId = useId();
  if (!visible) return null;

  const value = field.value ?? defaultValue ?? (multiple ? [] : '');
  const hint = placeholder ?? placeholderOptions?.label;
  const isEmpty = multiple ? (value as unknown[]).length === 0 : isNone(value);
  const labelOf = (one: unknown) =>
    placeholderOptions?.options.find((option) => option.value === one)?.label ?? String(one);

  // Without `renderValue` the select shows the chosen menu item.
  let renderValue: SelectProps<unknown>['renderValue'];
  if (isEmpty && hint) renderValue = () => <PlaceholderText>{hint}</PlaceholderText>;
  else if (!isEmpty && multiple && renderChips) {
    renderValue = () => (
      <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 0.5 }}>{renderChips(value as never[])}</Box>
    );
  } else if (!isEmpty && placeholderOptions) {
    renderValue = () => (multiple ? (value as unknown[]).map(labelOf).join(', ') : labelOf(value));
  }

  return (
    <FormControl fullWidth error={isInvalid} required={required} disabled={disabled}>
      {label && <InputLabel id={labelId}>{label}</InputLabel>}
      <Select
        displayEmpty
        labelId={label ? labelId : undefined}
        // As high as the text fields beside it.
        sx={props.size === 'small' ? undefined : { '&&': { minHeight: 50 } }}
        {...props}
        name={name}
        multiple={multiple}
        value={value}
        renderValue={renderValue}
        MenuProps={menuProps}
        inputRef={field.ref}
        onBlur={field.onBlur}
        onChange={(event, child) => {
          const next = event.target.value;
          // Choosing the item without a value clears the choice.
          field.onChange(multiple && (next as unknown[]).some(isNone) ? [] : next);
          onChange?.(event, child);
        }}
      />
      {message && <FormHelperText>{message}</FormHelperText>}
    </FormControl>
  );
}
