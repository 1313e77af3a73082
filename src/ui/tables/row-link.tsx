import { Link as MuiLink } from '@mui/material';
import type { ReactNode } from 'react';
import { Link, type LinkProps } from 'react-router';

interface Props extends Pick<LinkProps, 'to' | 'state'> {
  children: ReactNode;
}

/** Link that covers its whole table row. The row must be positioned. */
export const RowLink = (props: Props) => (
  <MuiLink
    component={Link}
    {...props}
    underline="none"
    sx={{
      color: 'text.primary',
      fontWeight: 600,
      // Up to two lines for long names.
      display: '-webkit-box',
      WebkitLineClamp: '2',
      WebkitBoxOrient: 'vertical',
      overflow: 'hidden',
      overflowWrap: 'anywhere',
      whiteSpace: 'normal',
      '&::after': { content: '""', position: 'absolute', inset: 0 },
      '&:hover::after': { bgcolor: 'greyBase.10', opacity: 0.04 },
      // The cell would cut off a ring around the name.
      '&:focus-visible': { outline: 0 },
      '&:focus-visible::after': {
        outline: '2px solid',
        outlineColor: 'primary.main',
        outlineOffset: -3,
        bgcolor: 'transparent',
        opacity: 1,
      },
    }}
  />
);
