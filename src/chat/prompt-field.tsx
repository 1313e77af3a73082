import { Button, InputAdornment, TextField } from '@mui/material';
import { type KeyboardEvent, type MouseEvent, useRef } from 'react';
import { useStore } from 'zustand';
import { AppIcon } from '../ui/app-icon.tsx';
import { textFieldActiveState } from '../ui/form/field-styles.tsx';
import { SteadyButton } from '../ui/steady-button.tsx';
import { useHeldText } from '../ui/typed-text/held-text.ts';
import type { Conversation } from './conversation.ts';

const LABEL = 'Ask anything about this meeting...';

interface Props {
  conversation: Conversation;
  onSend: (prompt: string) => void;
}

/** Input for questions. The next one can be typed while an answer is still to come. */
export function PromptField({ conversation, onSend }: Props) {
  const { prompt, isPending } = useStore(conversation.state);
  const hasText = prompt.trim() !== '';
  useHeldText(hasText);
  const canSend = !isPending && hasText;
  const send = () => {
    if (!canSend) return;
    onSend(prompt);
    conversation.setPrompt('');
  };
  const field = useRef<HTMLTextAreaElement>(null);
  const pressed =
    (act: () => void) =>
    ({ detail }: MouseEvent) => {
      act();
      // A press by keyboard would leave the focus on a button that is gone.
      if (detail === 0) field.current?.focus();
    };
  const sendOnEnter = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
    event.preventDefault();
    send();
  };
  return (
    <TextField
      fullWidth
      multiline
      minRows={1}
      maxRows={3}
      placeholder={LABEL}
      value={prompt}
      inputRef={field}
      onChange={({ target }) => conversation.setPrompt(target.value)}
      sx={[textFieldActiveState, { '& .MuiOutlinedInput-root': { bgcolor: 'greyBase.98' } }]}
      slotProps={{
        htmlInput: { 'aria-label': LABEL, onKeyDown: sendOnEnter },
        input: {
          endAdornment: (
            <InputAdornment position="end">
              {isPending ? (
                <Button
                  variant="contained-icon"
                  size="small"
                  aria-label="Stop"
                  onClick={pressed(conversation.stop)}
                >
                  <AppIcon icon="material-symbols:stop" />
                </Button>
              ) : (
                <SteadyButton
                  variant="contained-icon"
                  size="small"
                  aria-label="Send"
                  disabled={!canSend}
                  onClick={pressed(send)}
                >
                  <AppIcon icon="mdi:send-outline" />
                </SteadyButton>
              )}
            </InputAdornment>
          ),
        },
      }}
    />
  );
}
