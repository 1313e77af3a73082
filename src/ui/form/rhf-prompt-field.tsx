import { CircularProgress, InputAdornment, Typography } from '@mui/material';
import { type KeyboardEvent, useId } from 'react';
import { AppIcon } from '../app-icon.tsx';
import { SteadyIconButton } from '../steady-button.tsx';
import { RHFTextField } from './rhf-text-field.tsx';

interface Props {
  name: string;
  placeholder: string;
  maxCharacters?: number;
  isPending: boolean;
  onSend: () => void;
}

/** Field for an instruction that rewrites the text above it. Enter sends it, and doesn't submit the form. */
export function RHFPromptField({ isPending, onSend, ...field }: Props) {
  const id = useId();
  const sendOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
    event.preventDefault();
    onSend();
  };
  return (
    <>
      <Typography component="label" htmlFor={id} sx={{ display: 'block', mt: 2, mb: 1 }}>
        <strong>AI</strong> Edit
      </Typography>
      <RHFTextField
        id={id}
        {...field}
        onKeyDown={sendOnEnter}
        slotProps={{
          // No limit for pasting: a text that is too long is refused as a whole, not cut.
          htmlInput: { maxLength: undefined },
          input: {
            endAdornment: (
              <InputAdornment position="end">
                <SteadyIconButton aria-label="Rewrite" color="primary" disabled={isPending} onClick={onSend}>
                  {isPending ? (
                    <CircularProgress size={20} aria-label="Rewriting" />
                  ) : (
                    <AppIcon icon="mdi:send-outline" />
                  )}
                </SteadyIconButton>
              </InputAdornment>
            ),
          },
        }}
      />
    </>
  );
}
