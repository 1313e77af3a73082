import { Tooltip } from '@mui/material';
import type { ReactNode } from 'react';

/** Says why controls are disabled; a tooltip of their own would not show then. Nothing for an empty text. */
export function Explained({ by, children }: { by: string; children: ReactNode }) {
  return (
    // A finger taps what is disabled and expects an answer.
    <Tooltip describeChild title={by} enterTouchDelay={0} leaveTouchDelay={5000}>
      <div>{children}</div>
    </Tooltip>
  );
}
