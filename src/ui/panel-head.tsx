import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import { FORM_HEAD_ANCHOR } from './alerts.tsx';
import { SCROLLS_AWAY_WHEN_LOW } from './low-window.ts';

/** Height of the navigation bars, and so the `top` of sticky elements below them. */
export const BELOW_NAVIGATION = 121;

const UNDERLINED = { borderBottom: 1, borderColor: 'divider' };

const STAYING = {
  ...UNDERLINED,
  anchorName: FORM_HEAD_ANCHOR,
  position: 'sticky',
  top: BELOW_NAVIGATION,
  zIndex: 3,
  py: 1,
  bgcolor: 'background.default',
  ...SCROLLS_AWAY_WHEN_LOW,
};

interface Props {
  title: string;
  /** Stays in view while the page scrolls, for the buttons of long forms. */
  isSticky?: boolean;
  /** Draws a line below; a sticky head always has one. */
  isUnderlined?: boolean;
  /** What the title names, such as the switch that turns it on. */
  besideTitle?: ReactNode;
  children?: ReactNode;
}

/** Title of a part of a page, with its buttons at the right. */
export function PanelHead({ title, isSticky = false, isUnderlined = false, besideTitle, children }: Props) {
  return (
    <Stack
      direction="row"
      sx={[
        { flexWrap: 'wrap', alignItems: 'center', gap: 1, minHeight: 40, mb: 2 },
        isUnderlined && { ...UNDERLINED, pb: 1 },
        isSticky && STAYING,
      ]}
    >
      {/* A long title shrinks to the width of its longest word before the buttons wrap. */}
      <Typography
        variant="h3"
        component="h2"
        title={title}
        sx={{
          flex: besideTitle ? undefined : '1 1 min-content',
          display: '-webkit-box',
          WebkitLineClamp: '2',
          WebkitBoxOrient: 'vertical',
          overflow: 'hidden',
          overflowWrap: 'break-word',
        }}
      >
        {title}
      </Typography>
      {besideTitle && <Box sx={{ mr: 'auto' }}>{besideTitle}</Box>}
      {children}
    </Stack>
  );
}
