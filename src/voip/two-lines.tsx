import { Tooltip, Typography } from '@mui/material';
import type { ReactNode } from 'react';

interface Props {
  text: string;
  /** Second line, for values that have no column in a narrow window. */
  below: ReactNode;
}

/** A table row's name, cut after two lines; the tooltip has it all. */
export const TwoLines = ({ text, below }: Props) => (
  <>
    <Tooltip title={text} enterDelay={600}>
      <Typography
        variant="body2"
        sx={{
          display: '-webkit-box',
          WebkitLineClamp: 2,
          WebkitBoxOrient: 'vertical',
          overflow: 'hidden',
          overflowWrap: 'anywhere',
          whiteSpace: 'normal',
          fontWeight: 600,
          color: 'text.primary',
        }}
      >
        {text}
      </Typography>
    </Tooltip>
    {below}
  </>
);
