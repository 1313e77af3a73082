import { Box, Button, type ButtonProps, DialogActions, DialogContent, DialogTitle } from '@mui/material';
import { type FormEvent, type ReactNode, useEffect, useId, useState } from 'react';
import type { FieldValues, UseFormReturn } from 'react-hook-form';
import { CloseButton } from './close-button.tsx';
import { DiscardQuestion } from './discard-question.tsx';
import { ErrorBox } from './error-box.tsx';
import { FormProvider } from './form/form-provider.tsx';
import { LoadingButton } from './loading-button.tsx';
import { ignoreSecondPress } from './second-press.ts';
import { CONTENT_HEIGHT, StyledDialog } from './styled-dialog.tsx';
import { useHeldText } from './typed-text/held-text.ts';
import { useKeptForm } from './typed-text/kept-text.ts';
import { guardPage, useNeededPage } from './typed-text/page-guard.ts';
import { useStay } from './typed-text/use-unsaved-text.ts';
import { useOneAtATime } from './use-one-at-a-time.ts';

const LONGEST_LOCK_MS = 5000;

/** Keeps a dialog open while it waits for an answer, but at most for `LONGEST_LOCK_MS`. */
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
  /** Whether Escape and clicks beside the dialog don't close it. Once its form has changes, they ask first. */
  isPersistent?: boolean;
  /** Text of the main button; without it the dialog has no buttons. */
  submitLabel?: ReactNode;
  canSubmit?: boolean;
  /** Whether an action of the content is running, which keeps the dialog open. */
  isPending?: boolean;
  /** Whether the main button leads to another site's page. No question about typed words may hold that up. */
  leadsAway?: boolean;
  /** Whether the main button deletes something, and is red. */
  danger?: boolean;
  /** Reason why the last try failed. */
  error?: string;
  width?: number;
  /** Draws a line above and below the content. */
  dividers?: boolean;
  cancelColor?: ButtonProps['color'];
  /** Content at the left of the buttons. */
  aside?: ReactNode;
  /** Buttons in place of "Cancel" and the main one. */
  actions?: ReactNode;
  children: ReactNode;
}

/** While the promise from `onSubmit` is pending, the buttons are disabled and the main one shows it. */
type SubmitProps<Values extends FieldValues, Output> =
  | { methods?: undefined; onSubmit?: () => unknown }
  /** With a form, `onSubmit` gets its values, once they are valid. */
  | {
      methods: UseFormReturn<Values, unknown, Output>;
      onSubmit: (values: Output) => unknown;
      /**
       * What is edited, with its id. Typed text waits there when a call or a recording replaces the screen; undefined for
       * passwords and codes, which wait for nobody.
       */
      keptAs: string | undefined;
    };

/** Dialog with title, content and buttons, of which all dialogs with something to do are made. The main button and Enter submit. */
export function DialogFrame<Values extends FieldValues, Output = Values>({
  open = true,
  title,
  onClose,
  isPersistent = false,
  submitLabel,
  canSubmit = true,
  isPending = false,
  leadsAway = false,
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
  // The second press would close the dialog that the first one has opened, or press what lay below it.
  useEffect(() => {
    if (!open) return;
    ignoreSecondPress();
    return ignoreSecondPress;
  }, [open]);
  const [isBusy, setIsBusy] = useState(false);
  const submit = useOneAtATime(async (send: () => unknown) => {
    // The buttons still work while the dialog fades away.
    const sending = open && send();
    if (!(sending instanceof Promise)) return;
    setIsBusy(true);
    await sending.finally(() => setIsBusy(false));
  });
  const isLocked = useIsLocked(isBusy || isPending);
  const hasTyped = form.methods?.formState.isDirty ?? false;
  useHeldText(open && hasTyped);
  // What was chosen in a dialog without a form, such as a file, can be sent too.
  useNeededPage(open && Boolean(submitLabel) && canSubmit);
  useStay(open && hasTyped);
  const isGuarded = open && hasTyped && !leadsAway;
  useEffect(() => (isGuarded ? guardPage() : undefined), [isGuarded]);
  const [isAsking, setIsAsking] = useState(false);
  const leave = hasTyped ? () => setIsAsking(true) : onClose;

  // The buttons must not move when the message appears: it stands below them or, where no room is left, takes
  // that of the content.
  const [isFull, setIsFull] = useState(false);
  const checkRoom = (box: HTMLElement | null) => {
    const end = box?.closest('.MuiDialog-paper')?.getBoundingClientRect().bottom;
    if (box && end !== undefined && box.getBoundingClientRect().bottom > end) setIsFull(true);
  };
  const message = error && (
    <Box ref={checkRoom} sx={{ px: 3, pb: 2, mt: submitLabel && !isFull ? -2 : 0 }}>
      <ErrorBox privacyErrorCode={error} />
    </Box>
  );
  return (
    <StyledDialog
      open={open}
      onClose={isPersistent || isLocked ? undefined : leave}
      // Keeps keys from the menu that opened the dialog.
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
        {isFull && message}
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
              disabled={!canSubmit || isBusy}
            >
              {submitLabel}
            </LoadingButton>
          </DialogActions>
        )}
      </DialogForm>
      {open && isAsking && (
        <DiscardQuestion
          onKeep={() => setIsAsking(false)}
          onDiscard={() => {
            setIsAsking(false);
            onClose();
          }}
        />
      )}
      {!isFull && message}
    </StyledDialog>
  );
}

const FORM_STYLE = {
  display: 'flex',
  flexDirection: 'column',
  flexShrink: 0,
  maxHeight: CONTENT_HEIGHT,
} as const;

type FormProps<Values extends FieldValues, Output> = SubmitProps<Values, Output> & {
  submit: (send: () => unknown) => Promise<void>;
  children: ReactNode;
};

/** Keeps the form's text when something urgent replaces the screen, and brings it back. */
function KeptForm<Values extends FieldValues, Output>({
  place,
  methods,
}: {
  place: string;
  methods: UseFormReturn<Values, unknown, Output>;
}) {
  useKeptForm(place, methods.formState.isDirty, methods);
  return null;
}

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
        {form.keptAs && <KeptForm place={form.keptAs} methods={methods} />}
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
