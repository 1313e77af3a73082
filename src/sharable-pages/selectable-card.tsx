import { Box, Checkbox } from '@mui/material';
import type { ReactNode } from 'react';

interface Props {
  label: string;
  isSelected: boolean;
  onSelect: () => void;
  children: ReactNode;
}

/** A row that ticks its checkbox wherever it is pressed, for lists in which several entries can be chosen. */
export function SelectableCard({ label, isSelected, onSelect, children }: Props) {
  return (
    <Box
      component="label"
      sx={{
        display: 'flex',
        cursor: 'pointer',
        alignItems: 'center',
        gap: 1,
        p: 1,
        borderRadius: 1,
        bgcolor: isSelected ? 'purpleBase.98' : undefined,
        '&:hover': { bgcolor: isSelected ? 'purpleBase.98' : 'background.paper' },
      }}
    >
      <Checkbox
        size="small"
        checked={isSelected}
        onChange={onSelect}
        slotProps={{ input: { 'aria-label': label } }}
      />
      {children}
    </Box>
  );
}
