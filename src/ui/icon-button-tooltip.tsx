import { type IconButtonProps, Tooltip } from '@mui/material';
import type { ComponentProps, ReactNode } from 'react';
import { SteadyIconButton } from './steady-button.tsx';

type Props = Omit<IconButtonProps, 'title'> &
  /** With `href` the button is a link. */
  Pick<ComponentProps<'a'>, 'href' | 'target' | 'rel'> & { title: string };

/** Tooltip that opens when the pointer rests on a button, even on a disabled one. */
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

/** Icon button with its name as a tooltip. */
export const IconButtonTooltip = ({ title, ...props }: Props) => (
  <RestingTooltip title={title}>
    <SteadyIconButton aria-label={title} {...(props as IconButtonProps)} />
  </RestingTooltip>
);
