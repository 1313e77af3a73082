import Divider from '@mui/material/Divider';
import IconButton from '@mui/material/IconButton';
import ListItemIcon from '@mui/material/ListItemIcon';
import Menu from '@mui/material/Menu';
import MenuItem from '@mui/material/MenuItem';
import { useState } from 'react';
import { AppIcon, type IconName } from './app-icon.tsx';

export interface RowAction {
  label: string;
  icon: IconName;
  onClick: () => void;
  /** Does away with something; stands below a line. */
  danger?: boolean;
}

interface Props {
  /** What the row is about, for those who can't see it. */
  label: string;
  actions: RowAction[];
}

/** The button at the end of a row, with what can be done with it. */
export function RowMenu({ label, actions }: Props) {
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
        <AppIcon icon="ri:more-fill" />
      </IconButton>
      <Menu
        open={anchor !== null}
        anchorEl={anchor}
        onClose={close}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        {actions.flatMap(({ label, icon, onClick, danger }) => [
          danger && <Divider key={`above ${label}`} component="li" />,
          <MenuItem
            key={label}
            onClick={() => {
              close();
              onClick();
            }}
            sx={danger ? { color: 'error.main' } : undefined}
          >
            <ListItemIcon sx={{ color: 'inherit' }}>
              <AppIcon icon={icon} />
            </ListItemIcon>
            {label}
          </MenuItem>,
        ])}
      </Menu>
    </>
  );
}
