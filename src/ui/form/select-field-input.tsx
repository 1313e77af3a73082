import { MenuItem } from '@mui/material';
import type { SelectOption } from '../select-option.ts';
import { NULL_DISPLAY_VALUE } from '../text.ts';
import { RHFSelect } from './rhf-select.tsx';

interface Props {
  name: string;
  label: string;
  options: readonly SelectOption[];
  placeholder?: string;
  /** Adds an entry that clears the field. */
  isNullable?: boolean;
  isMultiValue?: boolean;
}

/** Form field for a choice from a fixed list. */
export const SelectFieldInput = ({ options, isNullable = false, isMultiValue, ...select }: Props) => (
  <RHFSelect {...select} multiple={isMultiValue}>
    {options.map((option) => (
      <MenuItem key={option.value} value={option.value}>
        {option.label}
      </MenuItem>
    ))}
    {isNullable && <MenuItem value="">{NULL_DISPLAY_VALUE}</MenuItem>}
  </RHFSelect>
);
