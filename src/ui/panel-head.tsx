import { Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';

/** Right below the navigation bars, which stay in view themselves. */
export const BELOW_NAVIGATION = 121;

const UNDERLINED = { borderBottom: 1, borderColor: 'divider' };

const STAYING = {
  ...UNDERLINED,
  position: 'sticky',
  top: BELOW_NAVIGATION,
  zIndex: 3,
  py: 1,
  bgcolor: 'background.default',
};

interface Props {
  title: string;
  /** Stays in view while the page scrolls, as the buttons of a long form have to. */
  isSticky?: boolean;
  /** Draws a line below, as there always is while it stays in view. */
  isUnderlined?: boolean;
  children?: ReactNode;
}

/** The title of a part of a page, with what can be done there at its right. */
export function PanelHead({ title, isSticky = false, isUnderlined = false, children }: Props) {
  return (
    <Stack
      direction="row"
      sx={[
        { flexWrap: 'wrap', alignItems: 'center', gap: 1, minHeight: 40, mb: 2 },
        isUnderlined && { ...UNDERLINED, pb: 1 },
        isSticky && STAYING,
      ]}
    >
      {/* A long title gives way to the buttons as far as its longest word lets it. */}
      <Typography
        variant="h3"
        component="h2"
        title={title}
        sx={{
          flex: '1 1 min-content',
          display: '-webkit-box',
          WebkitLineClamp: '2',
          WebkitBoxOrient: 'vertical',
          overflow: 'hidden',
          overflowWrap: 'break-word',
        }}
      >
        {title}
      </Typography>
      {children}
    </Stack>
  );
}
