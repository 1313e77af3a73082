import {
  Box,
  Button,
  type ButtonProps,
  ClickAwayListener,
  Divider,
  Link,
  Paper,
  Popper,
  Stack,
  Typography,
} from '@mui/material';
import { type Theme, ThemeProvider } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import {
  type KeyboardEvent,
  type ReactNode,
  useCallback,
  useEffect,
  useEffectEvent,
  useId,
  useRef,
  useState,
} from 'react';
import { whenSignedInAgain } from '../../../core/sign-in-again.ts';
import { AppIcon, type IconName } from '../../../ui/app-icon.tsx';
import { CloseButton } from '../../../ui/close-button.tsx';
import { SteadyButton } from '../../../ui/steady-button.tsx';

interface BarButtonProps extends Omit<ButtonProps, 'startIcon' | 'variant'> {
  icon: ReactNode;
  label: string;
  /** Whether only the icon is shown, with the label as its name. */
  isCompact?: boolean;
}

/** Button of the call bar. */
export function BarButton({ icon, label, isCompact = false, color = 'grey', ...props }: BarButtonProps) {
  if (isCompact) {
    return (
      <SteadyButton variant="outlined-icon" color={color} aria-label={label} title={label} {...props}>
        {icon}
      </SteadyButton>
    );
  }
  return (
    <SteadyButton
      variant="outlined"
      color={color}
      startIcon={icon}
      {...props}
      sx={{ flexShrink: 0, ...props.sx }}
    >
      {label}
    </SteadyButton>
  );
}

/** Link to an article of the help centre, if there is one. */
export const LearnMore = ({ href }: { href: string }) =>
  href && (
    <Link href={href} target="_blank" rel="noreferrer" sx={{ fontWeight: 700 }}>
      Learn More
    </Link>
  );

/** Layer of a popover: above the window of a call, which would cover the form's buttons. */
const aboveCallWindow = ({ zIndex }: Theme) => zIndex.modal + 2;

/** Lets the menus that a popover's fields open lie above it. */
const withMenusAbove = (theme: Theme): Theme => ({
  ...theme,
  zIndex: { ...theme.zIndex, modal: aboveCallWindow(theme) + 1 },
});

/** The first field of a popover's form, or else its first button. */
const findField = (dialog: HTMLElement) =>
  dialog.querySelector<HTMLElement>('.fields input:not([hidden], [aria-hidden])') ??
  dialog.querySelector<HTMLElement>('.fields :is([role="combobox"], button)');

/** Closes the open popover. A mouse does so on its way to the next one, the keyboard doesn't. */
let closeShown: (() => void) | undefined;

/**
 * Whether a popover is open, and the function that opens or closes it. It may open by itself, but never takes the place of a form
 * that is being filled in, and only people close it.
 */
export function useOpening(opensItself: boolean) {
  const [isOpen, setIsOpen] = useState(false);
  useEffect(() => {
    if (opensItself && !document.querySelector('[role=dialog]')) setIsOpen(true);
  }, [opensItself]);
  return [isOpen, setIsOpen] as const;
}

interface Props {
  icon: IconName;
  label: string;
  isCompact?: boolean;
  open: boolean;
  onOpen: () => void;
  onClose: () => void;
  heading: string;
  maxWidth?: number;
  /** Whether it is aligned to the button's right edge below 1200 px, for buttons on the right. */
  isFarRight?: boolean;
  children: ReactNode;
}

/**
 * Button of the call bar with a popover above it. The page behind can still be used, since a popover may open by
 * itself.
 */
export function SourcePopover({
  icon,
  label,
  isCompact,
  open,
  onOpen,
  onClose,
  heading,
  maxWidth = 600,
  isFarRight = false,
  children,
}: Props) {
  const [button, setButton] = useState<HTMLButtonElement | null>(null);
  const headingId = useId();
  const isPressed = useRef(false);
  // Without a keyboard, a focused field would open one on the screen.
  const hasKeyboard = useMediaQuery('(hover: hover)', { noSsr: true });
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('lg'), { noSsr: true });
  const press = () => {
    isPressed.current = !open;
    (open ? onClose : onOpen)();
  };
  // Whoever opens the form goes on in it, and is back at its button afterwards.
  const moveFocus = useCallback(
    (dialog: HTMLElement | null) => {
      if (isPressed.current) ((hasKeyboard && dialog && findField(dialog)) || dialog)?.focus();
      isPressed.current = false;
      return () => {
        if (dialog?.contains(document.activeElement)) button?.focus();
      };
    },
    [button, hasKeyboard],
  );
  // The press that opens a form, held a little longer, would send it.
  const ignoreHeldEnter = (event: KeyboardEvent) => {
    if (event.key === 'Enter' && event.repeat) event.preventDefault();
  };
  const close = useEffectEvent(onClose);
  useEffect(() => {
    if (!open) return;
    const closeThis = () => close();
    // Wherever the focus is: a popover that opened by itself may cover the notes in which somebody types.
    const listen = ({ key }: globalThis.KeyboardEvent) => key === 'Escape' && close();
    document.addEventListener('keydown', listen);
    closeShown?.();
    closeShown = closeThis;
    return () => {
      document.removeEventListener('keydown', listen);
      if (closeShown === closeThis) closeShown = undefined;
    };
  }, [open]);
  return (
    // Not at the click, which a menu that opens at the press takes away from its field. What was filled in outlives a
    // new sign-in.
    <ClickAwayListener mouseEvent="onMouseDown" onClickAway={() => open && !whenSignedInAgain() && onClose()}>
      <Box sx={{ flexShrink: 0 }} onKeyDown={ignoreHeldEnter}>
        <BarButton
          ref={setButton}
          icon={<AppIcon icon={icon} />}
          label={label}
          isCompact={isCompact}
          aria-haspopup="dialog"
          aria-expanded={open}
          // A double press would undo itself.
          onClick={({ detail }) => detail < 2 && press()}
          sx={
            open ? { outline: '1.5px solid', outlineColor: 'grey.light', outlineOffset: '1.5px' } : undefined
          }
        />
        <Popper
          open={open && button !== null}
          anchorEl={button}
          placement={isFarRight && !isWide ? 'top-end' : 'top-start'}
          modifiers={[
            { name: 'offset', options: { offset: [0, 12] } },
            { name: 'preventOverflow', options: { padding: isWide ? 64 : 16, altAxis: true } },
            { name: 'flip', enabled: false },
          ]}
          sx={{ zIndex: aboveCallWindow }}
        >
          <Paper
            ref={moveFocus}
            tabIndex={-1}
            role="dialog"
            aria-labelledby={headingId}
            elevation={8}
            sx={{
              position: 'relative',
              p: 2,
              width: 'calc(100vw - 32px)',
              maxWidth: { xs: 400, md: maxWidth },
              maxHeight: 'calc(100vh - 96px)',
              overflowY: 'auto',
              outline: 'none',
              '@media (max-width: 491.95px)': { maxWidth: 325 },
            }}
          >
            <CloseButton onClick={onClose} sx={{ position: 'absolute', right: 8, top: 8 }} />
            <Typography id={headingId} variant="h3" component="h2" sx={{ mb: 1, pr: 5 }}>
              {heading}
            </Typography>
            <ThemeProvider theme={withMenusAbove}>{children}</ThemeProvider>
          </Paper>
        </Popper>
      </Box>
    </ClickAwayListener>
  );
}

/** Fields of the form, between two lines above its buttons. */
export function PopoverForm({
  submit,
  onCancel,
  canCancel = true,
  children,
}: {
  submit: ReactNode;
  onCancel: () => void;
  canCancel?: boolean;
  children: ReactNode;
}) {
  return (
    <>
      <Divider sx={{ my: 2 }} />
      <Box className="fields">{children}</Box>
      <Divider sx={{ my: 2 }} />
      <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
        <Button variant="outlined" color="grey" size="small" disabled={!canCancel} onClick={onCancel}>
          Cancel
        </Button>
        {submit}
      </Stack>
    </>
  );
}
