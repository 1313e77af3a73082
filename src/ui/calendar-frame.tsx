import { styled } from '@mui/material/styles';
import 'react-day-picker/style.css';

/** Frame that gives a calendar the interface's style. */
export const CalendarFrame = styled('div')(({ theme }) => ({
  ...theme.typography.body2,
  '& .rdp-root': {
    '--rdp-accent-color': theme.palette.primary.main,
    '--rdp-accent-background-color': theme.palette.purpleBase[98],
    '--rdp-day-width': '36px',
    '--rdp-day-height': '36px',
    '--rdp-day_button-width': '34px',
    '--rdp-day_button-height': '34px',
    '--rdp-nav-height': '40px',
    '--rdp-months-gap': '24px',
  },
  '& .rdp-selected': { fontSize: 'inherit' },
  '& .rdp-month_caption': { justifyContent: 'center', fontSize: 16 },
  '& .rdp-nav': { insetInlineStart: 0, justifyContent: 'space-between', pointerEvents: 'none' },
  '& .rdp-nav button': { pointerEvents: 'auto' },
  '& .rdp-today:not(.rdp-outside) .rdp-day_button': { border: `1px solid ${theme.palette.primary.main}` },
}));
