import { Box, Button, type ButtonProps, DialogActions, DialogContent, DialogTitle } from '@mui/material';
import { type FormEvent, type ReactNode, useEffect, useId, useState } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { CloseButton } from './close-button.tsx';
import { ErrorBox } from './error-box.tsx';
import { FormProvider } from './form/form-provider.tsx';
import { LoadingButton } from './loading-button.tsx';
import { ignoreSecondPress } from './second-press.ts';
import { CONTENT_HEIGHT, StyledDialog } from './styled-dialog.tsx';
import { useHeldText } from './typed-text/held-text.ts';
import { useOneAtATime } from './use-one-at-a-time.ts';

const LONGEST_LOCK_MS = 5000;

/** What is being sent keeps the dialog open for its answer, but one that hangs keeps nobody in it. */
function useIsLocked(isBusy: boolean): boolean {
  const [isHanging, setIsHanging] = useState(false);
  useEffect(() => {
    if (!isBusy) return;
    const timer = setTimeout(() => setIsHanging(true), LONGEST_LOCK_MS);
    return () => {
      clearTimeout(timer);
      setIsHanging(false);
    };
  }, [isBusy]);
  return isBusy && !isHanging;
}

interface FrameProps {
  open?: boolean;
  title: ReactNode;
  onClose: () => void;
  /** Escape and a click beside the dialog do nothing, as always once something was typed into its form. */
  isPersistent?: boolean;
  /** Names the main button. Without it the dialog has no buttons. */
  submitLabel?: ReactNode;
  canSubmit?: boolean;
  /** Something is under way that was begun in the content. */
  isPending?: boolean;
  /** The main button does away with something. */
  danger?: boolean;
  /** Why it failed. */
  error?: string;
  width?: number;
  /** Draws a line above and below the content. */
  dividers?: boolean;
  cancelColor?: ButtonProps['color'];
  /** Stands at the left of the buttons. */
  aside?: ReactNode;
  /** Buttons in place of "Cancel" and the main one. */
  actions?: ReactNode;
  children: ReactNode;
}

/** While the promise that `onSubmit` returns is pending, nothing can be pressed, and the main button says so. */
type SubmitProps<Values extends FieldValues, Output> =
  | { methods?: undefined; onSubmit?: () => unknown }
  /** A form, whose values are submitted once they keep to its rules. */
  | { methods: UseFormReturn<Values, unknown, Output>; onSubmit: (values: Output) => unknown };

/** A dialog with its title, its content and its buttons. The main button and Enter submit. */
export function DialogFrame<Values extends FieldValues, Output = Values>({
  open = true,
  title,
  onClose,
  isPersistent = false,
  submitLabel,
  canSubmit = true,
  isPending = false,
  danger = false,
  error,
  width,
  dividers = false,
  cancelColor = 'grey',
  aside,
  actions,
  children,
  ...form
}: FrameProps & SubmitProps<Values, Output>) {
  const titleId = useId();
  useEffect(() => ignoreSecondPress, []);
  const [isBusy, setIsBusy] = useState(false);
  const submit = useOneAtATime(async (send: () => unknown) => {
    // It can still be pressed while it fades away.
    const sending = open && send();
    if (!(sending instanceof Promise)) return;
    setIsBusy(true);
    await sending.finally(() => setIsBusy(false));
  });
  const isLocked = useIsLocked(isBusy || isPending);
  // Only a button gives up what was typed.
  const hasTyped = form.methods?.formState.isDirty ?? false;
  useHeldText(open && hasTyped);
  return (
    <StyledDialog
      open={open}
      onClose={isPersistent || hasTyped || isLocked ? undefined : onClose}
      // A menu that opened the dialog would take the keys for its own.
      onKeyDown={(event) => event.stopPropagation()}
      aria-labelledby={titleId}
      sx={{ '& .MuiDialog-paper': { width } }}
    >
      <DialogForm {...form} submit={submit}>
        <DialogTitle id={titleId}>{title}</DialogTitle>
        <CloseButton
          disabled={isLocked}
          onClick={onClose}
          sx={{ position: 'absolute', right: 12, top: 12 }}
        />
        <DialogContent dividers={dividers}>{children}</DialogContent>
        {actions && <DialogActions sx={{ flexWrap: 'wrap' }}>{actions}</DialogActions>}
        {submitLabel && (
          <DialogActions sx={{ flexWrap: 'wrap' }}>
            {aside && <Box sx={{ mr: 'auto' }}>{aside}</Box>}
            <Button size="small" variant="outlined" color={cancelColor} disabled={isLocked} onClick={onClose}>
              Cancel
            </Button>
            <LoadingButton
              type="submit"
              size="small"
              variant="contained"
              color={danger ? 'error' : 'primary'}
              loading={isBusy}
              disabled={!canSubmit}
              // Looks disabled, yet keeps the focus: keys such as Escape would otherwise miss the dialog.
              aria-disabled={isBusy || undefined}
              className={isBusy ? 'Mui-disabled' : undefined}
            >
              {submitLabel}
            </LoadingButton>
          </DialogActions>
        )}
      </DialogForm>
      {/* Under the buttons, which then stay where the pointer is. */}
      {error && (
        <Box sx={{ px: 3, pb: 2, mt: submitLabel ? -2 : 0 }}>
          <ErrorBox privacyErrorCode={error} />
        </Box>
      )}
    </StyledDialog>
  );
}

const FORM_STYLE = {
  display: 'flex',
  flexDirection: 'column',
  minHeight: 0,
  maxHeight: CONTENT_HEIGHT,
} as const;

type FormProps<Values extends FieldValues, Output> = SubmitProps<Values, Output> & {
  submit: (send: () => unknown) => Promise<void>;
  children: ReactNode;
};

function DialogForm<Values extends FieldValues, Output>({
  submit,
  children,
  ...form
}: FormProps<Values, Output>) {
  if (form.methods) {
    const { methods, onSubmit } = form;
    return (
      <FormProvider
        methods={methods}
        onSubmit={(values) => submit(() => onSubmit(values))}
        style={FORM_STYLE}
      >
        {children}
      </FormProvider>
    );
  }
  const submitPlain = (event: FormEvent) => {
    event.preventDefault();
    event.stopPropagation();
    void submit(() => form.onSubmit?.());
  };
  return (
    <form noValidate onSubmit={submitPlain} style={FORM_STYLE}>
      {children}
    </form>
  );
}
