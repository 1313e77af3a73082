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
  /** What comes of it, below the label. */
  text?: string;
  icon: IconName;
  onClick: () => void;
  /** Does away with something; stands below a line. */
  danger?: boolean;
  /** Why it can't be chosen. */
  refusal?: string;
}

const TWO_LINES = {
  primary: { sx: { fontWeight: 600 } },
  secondary: { variant: 'body2', sx: { whiteSpace: 'normal' } },
} as const;

interface Props {
  /** What the row is about, for those who can't see it. */
  label: string;
  actions: RowAction[];
  /** What was chosen is under way. */
  isPending?: boolean;
}

/** The button at the end of a row, with what can be done with it. */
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
      >
        {actions.flatMap(({ label, text, icon, onClick, danger, refusal }) => [
          danger && <Divider key={`above ${label}`} component="li" />,
          <Explained key={label} by={refusal}>
            <MenuItem
              disabled={refusal !== undefined}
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

/** Tells beside an entry why it can't be chosen. */
function Explained({ by, children }: { by?: string; children: ReactElement }) {
  if (by === undefined) return children;
  return (
    <Tooltip title={by} describeChild placement="left">
      <div role="none">{children}</div>
    </Tooltip>
  );
}
