import {
  CircularProgress,
  Divider,
  IconButton,
  ListItemIcon,
  ListItemText,
  Menu,
  MenuItem,
  Tooltip,
} from '@mui/material';
import { type ReactElement, useState } from 'react';
import { AppIcon, type IconName } from '../app-icon.tsx';

export interface RowAction {
  label: string;
  /** Explanation below the label. */
  text?: string;
  icon: IconName;
  onClick: () => void;
  /** Deletes something: the entry is red and has a line above it. */
  danger?: boolean;
  /** Reason why the entry is disabled. */
  refusal?: string;
}

const TWO_LINES = {
  primary: { sx: { fontWeight: 600 } },
  secondary: { variant: 'body2', sx: { whiteSpace: 'normal' } },
} as const;

interface Props {
  /** Name of the row for screen readers. */
  label: string;
  actions: RowAction[];
  /** Whether a chosen action is still running. */
  isPending?: boolean;
}

/** Button at the end of a row with a menu of actions. */
export function RowMenu({ label, actions, isPending = false }: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const close = () => setAnchor(null);
  return (
    <>
      <IconButton
        aria-label={`Actions for ${label}`}
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        {isPending ? (
          <CircularProgress size={20} color="inherit" aria-label="Saving" />
        ) : (
          <AppIcon icon="ri:more-fill" />
        )}
      </IconButton>
      <Menu
        open={anchor !== null}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
        // The keyboard reaches disabled entries too, which then tell their reason.
        slotProps={{ list: { disabledItemsFocusable: true } }}
      >
        {actions.flatMap(({ label, text, icon, onClick, danger, refusal }) => [
          danger && <Divider key={`above ${label}`} component="li" />,
          <Explained key={label} by={refusal}>
            <MenuItem
              disabled={refusal !== undefined}
              aria-description={refusal}
              onClick={() => {
                close();
                onClick();
              }}
              sx={danger ? { color: 'error.main' } : undefined}
            >
              <ListItemIcon sx={{ color: 'inherit' }}>
                <AppIcon icon={icon} />
              </ListItemIcon>
              {text ? <ListItemText primary={label} secondary={text} slotProps={TWO_LINES} /> : label}
            </MenuItem>
          </Explained>,
        ])}
      </Menu>
    </>
  );
}

/** Place above the entry where there is no room beside the menu, as on phones. */
const ROOM_ABOVE = {
  popperOptions: { modifiers: [{ name: 'flip', options: { fallbackPlacements: ['right', 'top'] } }] },
};

/** Time for which a tap shows the reason. */
const READING_MS = 5000;

/** Tooltip with the reason why an entry is disabled, which a tap shows too. */
function Explained({ by, children }: { by?: string; children: ReactElement }) {
  const [isShown, setIsShown] = useState(false);
  if (by === undefined) return children;
  return (
    <Tooltip
      title={by}
      describeChild
      open={isShown}
      onOpen={() => setIsShown(true)}
      onClose={() => setIsShown(false)}
      placement="left"
      leaveTouchDelay={READING_MS}
      slotProps={{ popper: ROOM_ABOVE }}
    >
      <div role="none" onClick={() => setIsShown(true)}>
        {children}
      </div>
    </Tooltip>
  );
}
