import MenuItem from '@mui/material/MenuItem';
import Typography from '@mui/material/Typography';
import { useId } from 'react';
import type { SelectOption } from '../select-option.ts';
import { NULL_DISPLAY_VALUE } from '../text.ts';
import { RHFSelect } from './rhf-select.tsx';

interface Props {
  name: string;
  label: string;
  options: SelectOption[];
  /** Offers an entry that leaves the field without a value. */
  nullable?: boolean;
  multiple?: boolean;
}

/** A labelled choice from a fixed list. */
export function SelectFieldInput({ name, label, options, nullable = false, multiple = false }: Props) {
  const labelId = useId();
  return (
    <div>
      <Typography id={labelId} sx={{ mb: 1, fontWeight: 600 }}>
        {label}
      </Typography>
      <RHFSelect name={name} labelId={labelId} multiple={multiple}>
        {options.map((option) => (
          <MenuItem key={option.value} value={option.value}>
            {option.label}
          </MenuItem>
        ))}
        {nullable && <MenuItem value="">{NULL_DISPLAY_VALUE}</MenuItem>}
      </RHFSelect>
    </div>
  );
}
