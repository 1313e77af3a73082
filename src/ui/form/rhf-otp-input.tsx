import { Box, FormControl, FormHelperText } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { OTPInput } from 'input-otp';
import type { SyntheticEvent } from 'react';
import { useId } from 'react';
import { useBoundField } from './bound-field.ts';

interface Props {
  name: string;
  length?: number;
  /** Called when the form has the new text. */
  onChange?: (text: string) => void;
  fieldSx?: SxProps<Theme>;
  wrapperSx?: SxProps<Theme>;
  disabled?: boolean;
  autoFocus?: boolean;
  'aria-label'?: string;
}

const list = (sx: SxProps<Theme> | undefined) => (Array.isArray(sx) ? sx : [sx]);

/** Field for a code with one box per character, but a single input, so that pasting and autofill work. */
export function RHFOtpInput({
  name,
  length = 6,
  onChange,
  fieldSx,
  wrapperSx,
  'aria-label': label = 'One-time code',
  ...props
}: Props) {
  const { field, isInvalid, message } = useBoundField(name);
  const messageId = useId();
  const box = {
    display: 'grid',
    placeItems: 'center',
    flex: '0 1 48px',
    height: 48,
    border: 1,
    borderColor: isInvalid ? 'error.main' : 'greyBase.80',
    borderRadius: 0.5,
    bgcolor: 'background.paper',
    typography: 'h3',
    '&[data-active=true]': {
      borderColor: 'primary.main',
      boxShadow: 'inset 0 0 0 1px currentColor',
      color: 'primary.main',
    },
  };
  /** Selects a complete code, so that typing or pasting replaces all of it, not just its last character. */
  const selectWhole = ({ currentTarget }: SyntheticEvent<HTMLInputElement>) => {
    if (currentTarget.value.length === length) currentTarget.select();
  };
  return (
    <FormControl fullWidth error={isInvalid}>
      <OTPInput
        {...props}
        ref={field.ref}
        name={name}
        maxLength={length}
        aria-label={label}
        aria-invalid={isInvalid}
        aria-describedby={isInvalid ? messageId : undefined}
        // Codes are often written in groups, such as "448-280".
        pasteTransformer={(text) => text.replace(/[^\p{L}\p{N}]/gu, '')}
        value={field.value ?? ''}
        onFocus={selectWhole}
        onClick={selectWhole}
        onBlur={field.onBlur}
        onChange={(text) => {
          field.onChange(text);
          onChange?.(text);
        }}
        render={({ slots }) => (
          <Box sx={[{ display: 'flex', gap: 1, width: '100%' }, ...list(wrapperSx)]}>
            {slots.map(({ char, isActive }, i) => (
              <Box key={i} data-active={isActive} sx={[box, ...list(fieldSx)]}>
                {char}
              </Box>
            ))}
          </Box>
        )}
      />
      {message && <FormHelperText id={messageId}>{message}</FormHelperText>}
    </FormControl>
  );
}
