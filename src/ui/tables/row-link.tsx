import { Link as MuiLink } from '@mui/material';
import type { ReactNode } from 'react';
import { Link, type LinkProps } from 'react-router';

interface Props extends Pick<LinkProps, 'to' | 'state'> {
  children: ReactNode;
}

/** The link in a table's row that answers to a press anywhere on it. The row is `position: relative`. */
export const RowLink = (props: Props) => (
  <MuiLink
    component={Link}
    {...props}
    underline="none"
    sx={{
      color: 'text.primary',
      fontWeight: 600,
      // Long names take a second line.
      display: '-webkit-box',
      WebkitLineClamp: '2',
      WebkitBoxOrient: 'vertical',
      overflow: 'hidden',
      overflowWrap: 'anywhere',
      whiteSpace: 'normal',
      '&::after': { content: '""', position: 'absolute', inset: 0 },
      '&:hover::after': { bgcolor: 'greyBase.10', opacity: 0.04 },
    }}
  />
);
