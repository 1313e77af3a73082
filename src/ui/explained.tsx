import Tooltip from '@mui/material/Tooltip';
import type { ReactNode } from 'react';

/** Says why controls are disabled; a tooltip of their own would not show then. Nothing for an empty text. */
export function Explained({ by, children }: { by: string; children: ReactNode }) {
  return (
    <Tooltip describeChild title={by}>
      <div>{children}</div>
    </Tooltip>
  );
}
