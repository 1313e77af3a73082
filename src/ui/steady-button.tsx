import { Button, type ButtonProps, IconButton, type IconButtonProps } from '@mui/material';
import { type FocusEvent, type MouseEvent, useState } from 'react';

type Press = Pick<ButtonProps, 'disabled' | 'className' | 'onClick' | 'onFocus' | 'onBlur'>;

/**
 * Props of a button that is disabled while somebody is on it, mostly by their own press. Until they go on, it only looks
 * disabled: a disabled one loses the focus, and the next key would miss the dialog, or start at the top of the page.
 */
function useSteadyFocus({ disabled, className, onClick, onFocus, onBlur }: Press) {
  const [hasFocus, setHasFocus] = useState(false);
  const isHeld = disabled && hasFocus;
  return {
    disabled: disabled && !hasFocus,
    'aria-disabled': disabled || undefined,
    className: isHeld ? `${className ?? ''} Mui-disabled` : className,
    onClick: (event: MouseEvent<HTMLButtonElement>) => (isHeld ? event.preventDefault() : onClick?.(event)),
    onFocus: (event: FocusEvent<HTMLButtonElement>) => {
      setHasFocus(true);
      onFocus?.(event);
    },
    onBlur: (event: FocusEvent<HTMLButtonElement>) => {
      // While another window is in front, the focus stays here.
      setHasFocus(document.activeElement === event.currentTarget);
      onBlur?.(event);
    },
  };
}

/** Button that keeps the focus when it is disabled. */
export const SteadyButton = (props: ButtonProps) => <Button {...props} {...useSteadyFocus(props)} />;

/** Icon button that keeps the focus when it is disabled. */
export const SteadyIconButton = (props: IconButtonProps) => (
  <IconButton {...props} {...useSteadyFocus(props)} />
);
