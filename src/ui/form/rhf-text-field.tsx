import { Box, TextField, type TextFieldProps } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { useForkRef } from '@mui/material/utils';
import type { ChangeEvent, ReactNode, Ref } from 'react';
import { useBoundField } from './bound-field.ts';

type Props = Omit<TextFieldProps, 'name' | 'ref' | 'inputRef' | 'onChange'> & {
  name: string;
  maxCharacters?: number;
  /** Word after the counter. */
  unit?: string;
  boxSx?: SxProps<Theme>;
  /** Called when the form has the new text. */
  onChange?: (event: ChangeEvent<HTMLInputElement | HTMLTextAreaElement>) => void;
  ref?: Ref<HTMLInputElement>;
};

/**
 * Attributes of a field for an e-mail address: phones bring the keyboard with an "@". The type "email" does, too, but
 * rewrites addresses with letters such as "ü".
 */
export const ADDRESS_KEYBOARD = { inputMode: 'email', autoCapitalize: 'none' } as const;

export function RHFTextField({
  name,
  maxCharacters,
  unit = '',
  boxSx,
  onChange,
  ref,
  slotProps,
  ...props
}: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const value = String(props.value ?? field.value ?? '');
  const text = isInvalid ? message : (props.helperText ?? message);

  return (
    <Box sx={[{ width: '100%' }, ...(Array.isArray(boxSx) ? boxSx : [boxSx])]}>
      <TextField
        fullWidth
        {...props}
        name={name}
        value={value}
        onChange={(event) => {
          field.onChange(event);
          onChange?.(event);
        }}
        onBlur={(event) => {
          field.onBlur();
          props.onBlur?.(event);
        }}
        inputRef={useForkRef(field.ref, ref)}
        // The browser's own limit: it cuts pasted text, but lets people shorten a stored text that is too
        // long.
        slotProps={{ ...slotProps, htmlInput: { maxLength: maxCharacters, ...slotProps?.htmlInput } }}
        error={props.error ?? isInvalid}
        helperText={
          maxCharacters === undefined ? (
            text
          ) : (
            <TextWithCounter count={value.length} limit={maxCharacters} unit={unit}>
              {text}
            </TextWithCounter>
          )
        }
      />
    </Box>
  );
}

interface CounterProps {
  count: number;
  limit: number;
  unit: string;
  children: ReactNode;
}

function TextWithCounter({ count, limit, unit, children }: CounterProps) {
  return (
    <Box component="span" sx={{ display: 'flex', justifyContent: 'space-between', gap: 1 }}>
      <span>{children}</span>
      <Box component="span" sx={{ color: count >= limit ? 'error.main' : 'text.secondary' }}>
        {count}/{limit} {unit}
      </Box>
    </Box>
  );
}
