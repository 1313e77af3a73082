import { IconButton, type IconButtonProps, Tooltip } from '@mui/material';
import type { ComponentProps, ReactNode } from 'react';

type Props = Omit<IconButtonProps, 'title'> &
  /** With an address, the button is a link. */
  Pick<ComponentProps<'a'>, 'href' | 'target' | 'rel'> & { title: string };

/** Tells about a button when the pointer has rested on it, also while it is disabled. */
export const RestingTooltip = ({ title, children }: { title: string; children: ReactNode }) => (
  <Tooltip
    title={title}
    enterDelay={1000}
    enterNextDelay={1000}
    leaveDelay={0}
    disableFocusListener
    disableTouchListener
  >
    <span>{children}</span>
  </Tooltip>
);

/** An icon button that tells what it does when the pointer rests on it. */
export const IconButtonTooltip = ({ title, ...props }: Props) => (
  <RestingTooltip title={title}>
    <IconButton aria-label={title} {...(props as IconButtonProps)} />
  </RestingTooltip>
);
