import { Divider, IconButton, MenuList, Popover, Typography } from '@mui/material';
import { useState } from 'react';
import { AppIcon } from '../ui/app-icon.tsx';
import { CheckboxMenuItem } from '../ui/menus/option-menu.tsx';
import { additionalCells, type LeaderboardColumn } from './leaderboard-rows.ts';

interface Props {
  checkedColumns: LeaderboardColumn[];
  onColumnToggle: (column: LeaderboardColumn) => void;
}

export function AdditionalColumnsPopover({ checkedColumns, onColumnToggle }: Props) {
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  return (
    <>
      <IconButton
        size="small"
        aria-label="Add Columns"
        aria-haspopup="menu"
        aria-expanded={anchor !== null}
        onClick={({ currentTarget }) => setAnchor(currentTarget)}
      >
        <AppIcon icon="mdi:chevron-down" />
      </IconButton>
      <Popover
        open={anchor !== null}
        anchorEl={anchor}
        onClose={() => setAnchor(null)}
        anchorOrigin={{ vertical: 'bottom', horizontal: 'left' }}
      >
        <Typography variant="body2" sx={{ px: 2, py: 1, fontWeight: 700 }}>
          Add Columns
        </Typography>
        <Divider />
        <MenuList aria-label="Add Columns" autoFocusItem>
          {additionalCells.map((column) => (
            <CheckboxMenuItem
              key={column.id}
              checked={checkedColumns.includes(column)}
              onClick={() => onColumnToggle(column)}
            >
              {column.label}
            </CheckboxMenuItem>
          ))}
        </MenuList>
      </Popover>
    </>
  );
}
