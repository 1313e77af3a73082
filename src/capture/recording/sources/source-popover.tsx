import {
  Box,
  Button,
  type ButtonProps,
  ClickAwayListener,
  Divider,
  Paper,
  Popper,
  Stack,
  Typography,
} from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type KeyboardEvent, type ReactNode, useEffect, useEffectEvent, useId, useState } from 'react';
import { AppIcon, type IconName } from '../../../ui/app-icon.tsx';
import { CloseButton } from '../../../ui/close-button.tsx';

interface BarButtonProps extends Omit<ButtonProps, 'startIcon' | 'variant'> {
  icon: ReactNode;
  label: string;
  /** Only the icon is shown; the label is its name. */
  isCompact?: boolean;
}

/** A control of the call bar. */
export function BarButton({ icon, label, isCompact = false, color = 'grey', ...props }: BarButtonProps) {
  if (isCompact) {
    return (
      <Button variant="outlined-icon" color={color} aria-label={label} title={label} {...props}>
        {icon}
      </Button>
    );
  }
  return (
    <Button variant="outlined" color={color} startIcon={icon} {...props} sx={{ flexShrink: 0, ...props.sx }}>
      {label}
    </Button>
  );
}

interface Props {
  icon: IconName;
  label: string;
  isCompact?: boolean;
  disabled?: boolean;
  open: boolean;
  onOpen: () => void;
  onClose: () => void;
  heading: string;
  maxWidth?: number;
  /** Below 1200 px it hangs from the button's right edge, for buttons that stand far right. */
  isFarRight?: boolean;
  children: ReactNode;
}

/**
 * A button of the call bar with the popover that opens above it. The page behind stays in reach: a popover
 * that has opened by itself is in nobody's way.
 */
export function SourcePopover({
  icon,
  label,
  isCompact,
  disabled,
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
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('lg'), { noSsr: true });
  const closeOnEscape = ({ key }: KeyboardEvent) => {
    if (key !== 'Escape') return;
    onClose();
    button?.focus();
  };
  // One that has opened by itself hasn't taken the focus, but lies over the notes.
  const closeUnfocused = useEffectEvent(({ key, target }: globalThis.KeyboardEvent) => {
    if (key === 'Escape' && target === document.body) onClose();
  });
  useEffect(() => {
    if (!open) return;
    const listen = (event: globalThis.KeyboardEvent) => closeUnfocused(event);
    document.addEventListener('keydown', listen);
    return () => document.removeEventListener('keydown', listen);
  }, [open]);
  return (
    <ClickAwayListener onClickAway={() => open && onClose()}>
      <Box sx={{ flexShrink: 0 }} onKeyDown={closeOnEscape}>
        <BarButton
          ref={setButton}
          icon={<AppIcon icon={icon} />}
          label={label}
          isCompact={isCompact}
          disabled={disabled}
          aria-haspopup="dialog"
          aria-expanded={open}
          onClick={open ? onClose : onOpen}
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
          sx={{ zIndex: 'modal' }}
        >
          <Paper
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
              '@media (max-width: 491.95px)': { maxWidth: 325 },
            }}
          >
            <CloseButton onClick={onClose} sx={{ position: 'absolute', right: 8, top: 8 }} />
            <Typography id={headingId} variant="h3" component="h2" sx={{ mb: 1, pr: 5 }}>
              {heading}
            </Typography>
            {children}
          </Paper>
        </Popper>
      </Box>
    </ClickAwayListener>
  );
}

/** The form's part between two lines, over its buttons. */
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
      <Box>{children}</Box>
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
