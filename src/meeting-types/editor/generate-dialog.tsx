import { yupResolver } from '@hookform/resolvers/yup';
import { CircularProgress, Fade, InputAdornment, Typography } from '@mui/material';
import { useId, useState } from 'react';
import { useForm, useFormContext, useWatch } from 'react-hook-form';
import { useLocation } from 'react-router';
import { object, string } from 'yup';
import { useChange } from '../../core/change.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { DialogFrame } from '../../ui/dialog-frame.tsx';
import { FieldLabel } from '../../ui/form/field-label.tsx';
import { RHFTextEditor } from '../../ui/form/rhf-text-editor.tsx';
import { RHFTextField } from '../../ui/form/rhf-text-field.tsx';
import { SteadyButton, SteadyIconButton } from '../../ui/steady-button.tsx';
import { formatTimeLeft, useSessionStorageWithTimeout } from '../../ui/time-lock.ts';
import { LONGEST_REQUEST } from '../type-rules.ts';

const REST_SECONDS = 30;

const schema = (subject: string) =>
  object({
    prompt: string()
      .trim()
      .required('Prompt is required')
      .max(LONGEST_REQUEST, `Prompt must be less than ${LONGEST_REQUEST} characters`),
    text: string().required(`${subject} is required`),
  });

interface Props {
  /** Kind of text that is written: "Script" or "Template". */
  subject: string;
  placeholder: string;
  generate: (prompt: string) => Promise<string>;
  onInsert: (text: string) => void;
  onClose: () => void;
}

/** Dialog that generates a text from a prompt and shows it before it is inserted. */
export function GenerateDialog({ subject, placeholder, generate, onInsert, onClose }: Props) {
  const { pathname } = useLocation();
  const methods = useForm({
    resolver: yupResolver(schema(subject)),
    mode: 'onTouched',
    defaultValues: { prompt: '', text: '' },
  });
  const [isWritten, setIsWritten] = useState(false);
  const { mutate, isPending, errorText } = useChange(generate, { showsError: true });

  const write = async () => {
    if (!(await methods.trigger('prompt'))) return;
    await mutate(methods.getValues('prompt'), {
      onSuccess: (text) => {
        methods.setValue('text', text);
        setIsWritten(true);
      },
    });
  };
  return (
    <DialogFrame
      title={`Generate ${subject}`}
      isPersistent
      dividers
      onClose={onClose}
      methods={methods}
      keptAs={`generated ${subject} ${pathname}`}
      submitLabel={isWritten && `Insert ${subject}`}
      canSubmit={!isPending}
      aside={<RegenerateButton subject={subject} isPending={isPending} onClick={write} />}
      onSubmit={({ text }) => {
        onInsert(text);
        onClose();
      }}
      error={isPending ? undefined : errorText}
    >
      <PromptField isPending={isPending} onSend={write} placeholder={isWritten ? undefined : placeholder} />
      {isWritten && (
        <Fade in timeout={1000}>
          <div>
            <FieldLabel sx={{ mt: 2 }}>{subject}</FieldLabel>
            <RHFTextEditor name="text" label={subject} style={{ height: '30vh' }} />
          </div>
        </Fade>
      )}
    </DialogFrame>
  );
}

interface PromptFieldProps {
  isPending: boolean;
  onSend: () => void;
  placeholder?: string;
}

function PromptField({ isPending, onSend, placeholder }: PromptFieldProps) {
  const id = useId();
  const { control } = useFormContext();
  const { length }: string = useWatch({ control, name: 'prompt' });
  return (
    <>
      <FieldLabel htmlFor={id}>Prompt</FieldLabel>
      <RHFTextField
        id={id}
        name="prompt"
        multiline
        rows={2}
        autoFocus
        placeholder={placeholder}
        slotProps={{
          input: {
            endAdornment: (
              <InputAdornment position="end">
                <SteadyIconButton
                  size="small"
                  color="primary"
                  aria-label="Send prompt"
                  disabled={isPending}
                  onClick={onSend}
                >
                  {isPending ? (
                    <CircularProgress size={16} aria-label="Writing" />
                  ) : (
                    <AppIcon icon="mdi:send-outline" />
                  )}
                </SteadyIconButton>
              </InputAdornment>
            ),
          },
        }}
      />
      <Typography
        variant="subtitle1"
        align="right"
        color={length > LONGEST_REQUEST ? 'error' : 'textSecondary'}
      >
        {length}/{LONGEST_REQUEST}
      </Typography>
    </>
  );
}

interface RegenerateButtonProps {
  subject: string;
  isPending: boolean;
  onClick: () => void;
}

/** Generates the text again; rests for a while after each use. */
function RegenerateButton({ subject, isPending, onClick }: RegenerateButtonProps) {
  const { timeoutPassed, timeLeft, startTimer } = useSessionStorageWithTimeout(
    `regenerate${subject}`,
    REST_SECONDS,
  );
  return (
    <SteadyButton
      size="small"
      color="grey"
      disabled={isPending || !timeoutPassed}
      startIcon={isPending ? <CircularProgress size={16} color="inherit" /> : <AppIcon icon="mdi:refresh" />}
      onClick={() => {
        startTimer();
        onClick();
      }}
    >
      {timeoutPassed ? 'Regenerate' : `Regenerate in ${formatTimeLeft(timeLeft)}`}
    </SteadyButton>
  );
}
