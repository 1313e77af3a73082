import { Tooltip, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { TWO_LINES } from '../ui/tables/two-lines.ts';

interface Props {
  text: string;
  /** Second line, for values that have no column in a narrow window. */
  below: ReactNode;
}

/** A table row's name, cut after two lines; the tooltip has it all. */
export const TwoLines = ({ text, below }: Props) => (
  <>
    <Tooltip title={text} enterDelay={600}>
      <Typography variant="body2" sx={{ ...TWO_LINES, fontWeight: 600, color: 'text.primary' }}>
        {text}
      </Typography>
    </Tooltip>
    {below}
  </>
);
