import IconButton, { type IconButtonProps } from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import type { ComponentProps } from 'react';

type Props = Omit<IconButtonProps, 'title'> &
  /** With an address, the button is a link. */
  Pick<ComponentProps<'a'>, 'href' | 'target' | 'rel'> & { title: string };

/** An icon button that tells what it does when the pointer rests on it, also while it is disabled. */
export function IconButtonTooltip({ title, ...props }: Props) {
  return (
    <Tooltip
      title={title}
      enterDelay={1000}
      enterNextDelay={1000}
      leaveDelay={0}
      disableFocusListener
      disableTouchListener
    >
      <span>
        <IconButton aria-label={title} {...(props as IconButtonProps)} />
      </span>
    </Tooltip>
  );
}
