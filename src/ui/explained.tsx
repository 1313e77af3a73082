import { Tooltip } from '@mui/material';
import type { ReactNode } from 'react';

/** Tooltip with the reason why the controls inside are disabled; they show none themselves. */
export function Explained({ by, children }: { by: string; children: ReactNode }) {
  return (
    // Opens at once by touch, as the answer to a tap on a disabled control.
    <Tooltip describeChild title={by} enterTouchDelay={0} leaveTouchDelay={5000}>
      <div>{children}</div>
    </Tooltip>
  );
}
