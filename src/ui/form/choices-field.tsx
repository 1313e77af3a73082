import { Autocomplete, Checkbox, Chip, type ChipProps, TextField } from '@mui/material';
import { AppIcon } from '../app-icon.tsx';
import type { SelectOption } from '../select-option.ts';
import { useBoundField } from './bound-field.ts';

interface Props {
  /** Name of a form field whose value is a list. */
  name: string;
  label: string;
  options: SelectOption[];
  placeholder: string;
  getChipColor?: (value: string) => ChipProps['color'];
  /** Keeps values without an option, which are never shown, when a choice is removed. */
  keepsUnknown?: boolean;
}

/** Field for several choices from a list, which is searched by typing and stays open. */
export function ChoicesField({ name, label, options, placeholder, getChipColor, keepsUnknown }: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const values: string[] = field.value ?? [];
  const chosen = options.filter(({ value }) => values.includes(value));
  const takeBack = (removed: string) =>
    field.onChange(
      (keepsUnknown ? values : chosen.map(({ value }) => value)).filter((one) => one !== removed),
    );
  return (
    <Autocomplete
      multiple
      disableClearable
      disableCloseOnSelect
      // Above the field: below it, the list would cover the dialog's buttons. It keeps to the window, since it would
      // jump under the pointer whenever the page behind the dialog gets longer.
      slotProps={{ popper: { placement: 'top', popperOptions: { strategy: 'fixed' } } }}
      options={options}
      value={chosen}
      isOptionEqualToValue={(option, { value }) => option.value === value}
      getOptionKey={({ value }) => value}
      onChange={(_, next) => field.onChange(next.map(({ value }) => value))}
      onBlur={field.onBlur}
      renderOption={({ key, ...item }, option, { selected }) => (
        <li key={key} {...item}>
          <Checkbox size="small" checked={selected} tabIndex={-1} aria-hidden sx={{ mr: 1 }} />
          {option.label}
        </li>
      )}
      renderValue={(shown, getItemProps) =>
        shown.map((option, index) => {
          const { key, ...item } = getItemProps({ index });
          return (
            <Chip
              key={key}
              {...item}
              onDelete={() => takeBack(option.value)}
              variant="outlined"
              color={getChipColor?.(option.value)}
              label={option.label}
              deleteIcon={
                <AppIcon icon="mdi:close" fontSize="xxsmall" aria-label={`Remove ${option.label}`} />
              }
            />
          );
        })
      }
      renderInput={(params) => (
        <TextField
          {...params}
          label={label}
          inputRef={field.ref}
          placeholder={chosen.length === 0 ? placeholder : ''}
          error={isInvalid}
          helperText={message}
        />
      )}
    />
  );
}
