import { Box, Button, Divider, IconButton, Tooltip, Typography } from '@mui/material';
import { type MouseEvent, type ReactNode, useState } from 'react';
import { AppIcon } from './app-icon.tsx';
import { useThemeMode } from './theme-provider.tsx';

interface Props {
  message: ReactNode;
  tooltipTitle?: string;
  /** Address of the help article; without one there is no link. */
  onNext?: string;
  showReadMoreButton?: boolean;
  /** Opens by a tap instead of a long press, for elements without another function. */
  opensByTap?: boolean;
  placement?: 'right' | 'bottom';
  children: ReactNode;
}

const CARDS = {
  dark: {
    surface: 'elevationDark.1',
    title: 'common.white',
    message: 'greyBase.80',
    divider: 'greyBase.30',
    button: {
      color: 'primary.lighter',
      borderColor: 'primary.lighter',
      '&:hover': { color: 'primary.light', borderColor: 'primary.light' },
    },
  },
  light: {
    surface: 'elevation.1',
    title: 'text.primary',
    message: 'text.secondary',
    divider: 'action.hover',
    button: {},
  },
};

/** Other places when there is no room at the right, as on a phone. */
const PLACES = [{ name: 'flip', options: { fallbackPlacements: ['left', 'bottom', 'top'] } }];

/** Tooltip with a title, a text and a link to a help article. It is dark unless the system is. */
export function CustomizedToolTip({ children, opensByTap = false, placement = 'right', ...content }: Props) {
  const [open, setOpen] = useState(false);
  const card = CARDS[useThemeMode() === 'dark' ? 'light' : 'dark'];
  const openByTap = (event: MouseEvent) => {
    // Otherwise a label around it gives the focus to its field, which closes the tooltip.
    event.preventDefault();
    setOpen(true);
  };
  return (
    <Tooltip
      describeChild
      disableInteractive={false}
      // Stays closed while the pointer only passes.
      enterDelay={300}
      disableTouchListener={opensByTap}
      placement={placement}
      open={open}
      onOpen={() => setOpen(true)}
      onClose={() => setOpen(false)}
      title={<ToolTipContent {...content} card={card} onClose={() => setOpen(false)} />}
      slotProps={{
        popper: { popperOptions: { modifiers: PLACES } },
        tooltip: {
          // Keeps clicks in the tooltip from the tab or row that it explains.
          onClick: (event: MouseEvent) => event.stopPropagation(),
          sx: { p: 0, maxWidth: 320, bgcolor: card.surface, boxShadow: 8 },
        },
        arrow: { sx: { color: card.surface } },
      }}
    >
      <Box component="span" onClick={opensByTap ? openByTap : undefined} sx={{ display: 'inline-flex' }}>
        {children}
      </Box>
    </Tooltip>
  );
}

function ToolTipContent({
  message,
  tooltipTitle,
  onNext,
  showReadMoreButton = true,
  card,
  onClose,
}: Omit<Props, 'children' | 'opensByTap' | 'placement'> & {
  card: (typeof CARDS)['dark' | 'light'];
  onClose: () => void;
}) {
  return (
    <Box sx={{ p: 2, textAlign: 'left' }}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1, mb: 1 }}>
        <Typography sx={{ flexGrow: 1, fontWeight: 700, color: card.title }}>{tooltipTitle}</Typography>
        <IconButton size="small" aria-label="close" onClick={onClose} sx={{ m: -0.75, color: card.message }}>
          <AppIcon icon="mdi:close" fontSize="small" />
        </IconButton>
      </Box>
      <Typography component="div" sx={{ color: card.message }}>
        {message}
      </Typography>
      {showReadMoreButton && onNext && (
        <>
          <Divider sx={{ my: 1.5, borderColor: card.divider }} />
          <Button
            size="small"
            variant="outlined"
            component="a"
            href={onNext}
            target="_blank"
            rel="noreferrer"
            sx={{ bgcolor: card.surface, '&:hover': { bgcolor: card.surface }, ...card.button }}
          >
            Read More
          </Button>
        </>
      )}
    </Box>
  );
}
