import { IconButton, ListItemIcon, Menu, MenuItem } from '@mui/material';
import { useState } from 'react';
import { ReadOnlyTooltip } from '../core/permissions.tsx';
import { getPrivacyContent } from '../meetings/privacy-content.ts';
import { AppIcon } from '../ui/app-icon.tsx';
import type { HeaderActions } from './meeting-header.tsx';

/** The header's actions as a menu, for windows without room for buttons. */
export function HeaderOverflowMenu(props: HeaderActions & { isMeetingPrivate: boolean }) {
  const { canTogglePrivacy, canDelete, onPrivacy, onDelete, onCopyLink, isMeetingPrivate } = props;
  const { icon, menuEntry } = getPrivacyContent(isMeetingPrivate);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  const closeAnd = (action: () => void) => () => {
    setAnchor(null);
    action();
  };
  return (
    <>
      <IconButton
        size="small"
        aria-label="More"
        aria-haspopup="menu"
        onClick={(event) => setAnchor(event.currentTarget)}
      >
        <AppIcon icon="mdi:dots-vertical" />
      </IconButton>
      <Menu
        anchorEl={anchor}
        open={anchor !== null}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'top', horizontal: 'right' }}
        transformOrigin={{ vertical: 'top', horizontal: 'right' }}
      >
        <ReadOnlyTooltip readOnly={!canTogglePrivacy} placement="left">
          <MenuItem disabled={!canTogglePrivacy} onClick={closeAnd(onPrivacy)}>
            <ListItemIcon>
              <AppIcon icon={icon} />
            </ListItemIcon>
            {menuEntry}
          </MenuItem>
        </ReadOnlyTooltip>
        {canDelete && (
          <MenuItem onClick={closeAnd(onDelete)}>
            <ListItemIcon>
              <AppIcon icon="mdi:delete-outline" />
            </ListItemIcon>
            Delete
          </MenuItem>
        )}
        <MenuItem onClick={closeAnd(onCopyLink)}>
          <ListItemIcon>
            <AppIcon icon="mdi:link" />
          </ListItemIcon>
          Copy Link
        </MenuItem>
      </Menu>
    </>
  );
}
