import { Tooltip, Typography } from '@mui/material';
import type { ReactNode } from 'react';

interface Props {
  text: string;
  /** What has no column of its own in a narrow window. */
  below: ReactNode;
}

/** A row's name in a table, whole when the pointer rests on it. */
export const TwoLines = ({ text, below }: Props) => (
  <>
    <Tooltip title={text} enterDelay={600}>
      <Typography
        variant="body2"
        sx={{
          display: '-webkit-box',
          // Only a narrow window has a line below, and a name needs two there.
          WebkitLineClamp: below ? 2 : 1,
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
