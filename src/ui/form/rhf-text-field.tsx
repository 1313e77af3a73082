import Box from '@mui/material/Box';
import type { SxProps, Theme } from '@mui/material/styles';
import TextField, { type TextFieldProps } from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useForkRef } from '@mui/material/utils';
import type { ChangeEvent, Ref } from 'react';
import { useController } from 'react-hook-form';

type Props = Omit<TextFieldProps, 'name' | 'ref' | 'inputRef' | 'onChange'> & {
  name: string;
  maxCharacters?: number;
  boxSx?: SxProps<Theme>;
  /** Called after the form has the new text. */
  onChange?: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => void;
  ref?: Ref<HTMLInputElement>;
};

export function RHFTextField({ name, maxCharacters, boxSx, onChange, ref, ...props }: Props) {
  const { field, fieldState } = useController({ name });
  const value = String(props.value ?? field.value ?? '');
  const full = maxCharacters !== undefined && value.length >= maxCharacters;

  const change = (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => {
    const { length } = event.target.value;
    // An older text may be too long already: it can be shortened, it cannot grow.
    if (maxCharacters !== undefined && length > maxCharacters && length > value.length) return;
    field.onChange(event);
    onChange?.(event);
  };

  return (
    <Box sx={[{ width: '100%' }, ...(Array.isArray(boxSx) ? boxSx : [boxSx])]}>
      <TextField
        fullWidth
        {...props}
        name={name}
        value={value}
        onChange={change}
        onBlur={(event) => {
          field.onBlur();
          props.onBlur?.(event);
        }}
        inputRef={useForkRef(field.ref, ref)}
        error={props.error ?? fieldState.invalid}
        helperText={fieldState.error?.message ?? props.helperText}
      />
      {maxCharacters !== undefined && (
        <Typography
          variant="subtitle1"
          sx={{ mt: 0.5, textAlign: 'right', color: full ? 'error.main' : 'text.secondary' }}
        >
          {value.length}/{maxCharacters}
        </Typography>
      )}
    </Box>
  );
}
