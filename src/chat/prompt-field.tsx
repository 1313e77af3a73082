import Button from '@mui/material/Button';
import InputAdornment from '@mui/material/InputAdornment';
import TextField from '@mui/material/TextField';
import type { KeyboardEvent } from 'react';
import { useStore } from 'zustand';
import { AppIcon } from '../ui/app-icon.tsx';
import { textFieldActiveState } from '../ui/form/field-styles.tsx';
import type { Conversation } from './conversation.ts';

const LABEL = 'Ask anything about this meeting...';

interface Props {
  conversation: Conversation;
  onSend: (prompt: string) => void;
}

/** The next question can be typed while an answer is still to come. */
export function PromptField({ conversation, onSend }: Props) {
  const { prompt, isPending } = useStore(conversation.state);
  const canSend = !isPending && prompt.trim() !== '';
  const send = () => {
    if (!canSend) return;
    onSend(prompt);
    conversation.setPrompt('');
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
      onChange={({ target }) => conversation.setPrompt(target.value)}
      onKeyDown={sendOnEnter}
      sx={[textFieldActiveState, { '& .MuiOutlinedInput-root': { bgcolor: 'greyBase.98' } }]}
      slotProps={{
        htmlInput: { 'aria-label': LABEL },
        input: {
          endAdornment: (
            <InputAdornment position="end">
              {isPending ? (
                <Button variant="contained-icon" size="small" aria-label="Stop" onClick={conversation.stop}>
                  <AppIcon icon="material-symbols:stop" />
                </Button>
              ) : (
                <Button
                  variant="contained-icon"
                  size="small"
                  aria-label="Send"
                  disabled={!canSend}
                  onClick={send}
                >
                  <AppIcon icon="mdi:send-outline" />
                </Button>
              )}
            </InputAdornment>
          ),
        },
      }}
    />
  );
}
