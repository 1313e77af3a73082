import Box from '@mui/material/Box';
import Button, { type ButtonProps } from '@mui/material/Button';
import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import Popover, { type PopoverProps } from '@mui/material/Popover';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import useMediaQuery from '@mui/material/useMediaQuery';
import { type ReactNode, type RefObject, useId, useRef } from 'react';
import { AppIcon, type IconName } from '../ui/app-icon.tsx';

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

const ABOVE: Partial<PopoverProps> = {
  anchorOrigin: { vertical: 'top', horizontal: 'left' },
  transformOrigin: { vertical: 'bottom', horizontal: 'left' },
};
const ABOVE_RIGHT: Partial<PopoverProps> = {
  anchorOrigin: { vertical: 'top', horizontal: 'right' },
  transformOrigin: { vertical: 'bottom', horizontal: 'right' },
};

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

/** A button of the call bar with the popover that opens above it. */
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
  const button = useRef<HTMLButtonElement>(null);
  const headingId = useId();
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('lg'), { noSsr: true });
  return (
    <>
      <BarButton
        ref={button as RefObject<HTMLButtonElement>}
        icon={<AppIcon icon={icon} />}
        label={label}
        isCompact={isCompact}
        disabled={disabled}
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={onOpen}
        sx={open ? { outline: '1.5px solid', outlineColor: 'grey.light', outlineOffset: '1.5px' } : undefined}
      />
      <Popover
        open={open}
        onClose={onClose}
        anchorEl={() => button.current}
        marginThreshold={isWide ? 64 : 16}
        {...(isFarRight && !isWide ? ABOVE_RIGHT : ABOVE)}
        slotProps={{
          paper: {
            role: 'dialog',
            'aria-labelledby': headingId,
            sx: { p: 2, width: '100%', maxWidth: { xs: 'min(400px, calc(100% - 32px))', md: maxWidth } },
          },
        }}
      >
        <IconButton aria-label="close" onClick={onClose} sx={{ position: 'absolute', right: 8, top: 8 }}>
          <AppIcon icon="mdi:close" />
        </IconButton>
        <Typography id={headingId} variant="h3" component="h2" sx={{ mb: 1, pr: 5 }}>
          {heading}
        </Typography>
        {children}
      </Popover>
    </>
  );
}

/** The form's part between two lines, over its buttons. */
export function PopoverForm({
  submit,
  onCancel,
  children,
}: {
  submit: ReactNode;
  onCancel: () => void;
  children: ReactNode;
}) {
  return (
    <>
      <Divider sx={{ my: 2 }} />
      <Box>{children}</Box>
      <Divider sx={{ my: 2 }} />
      <Stack direction="row" sx={{ justifyContent: 'flex-end', gap: 1 }}>
        <Button variant="outlined" color="grey" size="small" onClick={onCancel}>
          Cancel
        </Button>
        {submit}
      </Stack>
    </>
  );
}
