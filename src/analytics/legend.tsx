import { Box, ButtonBase, Stack } from '@mui/material';
import type { ReactNode } from 'react';

export const Legend = ({ children }: { children: ReactNode }) => (
  <Stack
    component="ul"
    direction="row"
    aria-label="Legend"
    sx={{ flexWrap: 'wrap', justifyContent: 'center', columnGap: 2, m: 0, mt: 2, p: 0, listStyle: 'none' }}
  >
    {children}
  </Stack>
);

interface Props {
  label: string;
  color: string;
  onClick?: () => void;
}

export function LegendEntry({ label, color, onClick }: Props) {
  const entry = (
    <>
      <Box component="span" sx={{ width: 8, height: 8, mr: 1, borderRadius: '50%', bgcolor: color }} />
      {label}
    </>
  );
  const look = { display: 'flex', alignItems: 'center', minHeight: 28, typography: 'body2' };
  return (
    <li>
      {onClick ? (
        <ButtonBase onClick={onClick} sx={look}>
          {entry}
        </ButtonBase>
      ) : (
        <Box sx={look}>{entry}</Box>
      )}
    </li>
  );
}
