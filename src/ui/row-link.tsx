import MuiLink from '@mui/material/Link';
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
      '&::after': { content: '""', position: 'absolute', inset: 0 },
    }}
  />
);
