import { Tooltip, Typography, type TypographyProps } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import { type ReactNode, useRef, useState } from 'react';

interface Props {
  children: string;
  /** The text as it is drawn, where that differs. */
  drawn?: ReactNode;
  variant?: TypographyProps['variant'];
  color?: string;
  fontWeight?: number | string;
  sx?: SxProps<Theme>;
}

/** One line of text. If it is cut, a tooltip shows the whole text. */
export function OverflowToolTip({
  children,
  drawn = children,
  variant,
  color = 'text.primary',
  fontWeight,
  sx,
}: Props) {
  const [open, setOpen] = useState(false);
  const line = useRef<HTMLElement>(null);
  const isCut = () => line.current !== null && line.current.scrollWidth > line.current.clientWidth;
  return (
    <Tooltip
      title={children}
      open={open}
      onOpen={() => setOpen(isCut())}
      onClose={() => setOpen(false)}
      enterDelay={600}
      enterNextDelay={600}
    >
      <Typography
        ref={line}
        noWrap
        variant={variant}
        sx={[{ width: '80%', color, fontWeight }, ...(Array.isArray(sx) ? sx : [sx])]}
      >
        {drawn}
      </Typography>
    </Tooltip>
  );
}
