import { Select, type SelectProps } from '@mui/material';
import { useState } from 'react';
import { flushSync } from 'react-dom';

type Props = Omit<SelectProps<string>, 'variant' | 'open' | 'onOpen' | 'onClose'> & {
  /** Takes the focus. By then the menu keeps it no longer. */
  onClosed: () => void;
};

/** Choice for a text beside it, which gets the focus before the next letter is typed. */
export function PassingSelect({ onClosed, ...select }: Props) {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <Select
      size="small"
      {...select}
      open={isOpen}
      onOpen={() => setIsOpen(true)}
      onClose={() => {
        flushSync(() => setIsOpen(false));
        onClosed();
      }}
      MenuProps={{ disableRestoreFocus: true }}
    />
  );
}
