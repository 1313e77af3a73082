import type { Breakpoint } from '@mui/material/styles';
import useMediaQuery from '@mui/material/useMediaQuery';
import { theme } from './theme.ts';

/** Whether the window is at least as wide as the breakpoint. */
export const useResponsive = (_query: 'up', breakpoint: Breakpoint) =>
  useMediaQuery(theme.breakpoints.up(breakpoint), { noSsr: true });
