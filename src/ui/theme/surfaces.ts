import { Fade } from '@mui/material';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import { createElement } from 'react';
import { AppIcon } from '../app-icon.tsx';
import type { Controls } from './names.ts';
import { TYPED_BLANKS } from './typed-blanks.ts';

const LIFTED = `0 1px 3px 1px ${alpha('#999999', 0.15)}, 0 1px 2px 0 ${alpha('#999999', 0.3)}`;

/**
 * Menus fade in at their full size. While the library's own ones grow, their options move away under the pointer, and a
 * press on one is lost.
 */
const HELD_STILL = { slots: { transition: Fade } };

/** Styles of papers, cards, accordions, dialogs, menus, bars, and the page itself. */
export function surfaces({ palette, typography, breakpoints, transitions }: Theme): Controls {
  const border = `1px solid ${palette.greyBase[90]}`;
  const paper = palette.background.paper;
  const narrow = breakpoints.down('md');

  // Lighter than the palette's hover grey, which is too dark behind text.
  const pointedAt = {
    '&:hover, &.Mui-focusVisible': { backgroundColor: palette.greyBase[96], outline: 0 },
  };

  return {
    MuiPaper: {
      defaultProps: { elevation: 2 },
      styleOverrides: { root: { borderRadius: 4, border }, elevation: { boxShadow: LIFTED } },
    },
    MuiCard: {
      styleOverrides: { root: { position: 'relative', zIndex: 0, borderRadius: 8, boxShadow: LIFTED } },
    },
    MuiCardHeader: {
      defaultProps: { slotProps: { title: { variant: 'h3' }, subheader: { variant: 'body1' } } },
      styleOverrides: { root: { padding: 16 } },
    },
    MuiCardContent: { styleOverrides: { root: { padding: 16, '&:last-child': { paddingBottom: 16 } } } },
    MuiCardActions: { styleOverrides: { root: { padding: 16 } } },
    MuiAccordion: {
      defaultProps: { defaultExpanded: true, disableGutters: true },
      styleOverrides: {
        root: {
          overflow: 'hidden',
          border,
          boxShadow: 'none',
          '&, &:first-of-type, &:last-of-type': { borderRadius: 16 },
          '&::before': { display: 'none' },
        },
      },
    },
    MuiAccordionDetails: { styleOverrides: { root: { padding: 0, overflowY: 'auto' } } },
    MuiAccordionSummary: {
      defaultProps: { expandIcon: createElement(AppIcon, { icon: 'mdi:arrow-drop-down' }) },
      styleOverrides: {
        root: {
          minHeight: 48,
          padding: '0 24px',
          borderRadius: 15,
          '&.Mui-focusVisible': { outlineOffset: -2 },
          backgroundColor: palette.elevation[4],
          transition: transitions.create(['min-height', 'background-color', 'border-radius']),
          '&.Mui-expanded': {
            minHeight: 48,
            margin: 0,
            borderBottom: border,
            borderBottomLeftRadius: 0,
            borderBottomRightRadius: 0,
          },
        },
        content: { '&, &.Mui-expanded': { margin: 0 } },
      },
    },
    MuiAppBar: {
      styleOverrides: {
        root: {
          padding: '0 16px',
          zIndex: 40,
          boxShadow: 'none',
          backgroundColor: paper,
          color: palette.text.primary,
        },
      },
    },
    MuiToolbar: {
      defaultProps: { variant: 'dense', disableGutters: true },
      styleOverrides: {
        root: { backgroundColor: paper, boxShadow: 'none' },
        dense: { height: 48, minHeight: 48 },
      },
    },
    MuiContainer: { defaultProps: { maxWidth: 'xl' } },
    MuiDivider: { styleOverrides: { root: { borderRadius: 8 } } },
    MuiBackdrop: {
      styleOverrides: {
        root: { backgroundColor: 'rgba(26, 26, 26, 0.4)' },
        invisible: { backgroundColor: 'transparent' },
      },
    },
    MuiDialog: {
      styleOverrides: {
        paper: { margin: 0, borderRadius: 4, boxShadow: `0 24px 32px -8px ${alpha('#999999', 0.24)}` },
      },
    },
    MuiDialogTitle: {
      defaultProps: { variant: 'h2' },
      styleOverrides: {
        root: {
          padding: '24px 24px 0',
          [narrow]: { padding: '16px 16px 0' },
          overflowWrap: 'anywhere',
          // Room for the close button in the corner.
          '&:has(+ .MuiIconButton-root)': { paddingRight: 56 },
        },
      },
    },
    MuiDialogContent: { styleOverrides: { root: { padding: '0 24px', [narrow]: { padding: '0 16px' } } } },
    MuiDialogActions: {
      defaultProps: { disableSpacing: true },
      styleOverrides: {
        root: { gap: 8, padding: '0 24px 24px', [narrow]: { padding: '0 16px 16px' } },
      },
    },
    MuiPopover: { defaultProps: HELD_STILL },
    MuiMenu: {
      defaultProps: HELD_STILL,
      styleOverrides: { paper: { minWidth: 180, marginTop: 8, borderRadius: 4 } },
    },
    MuiMenuList: { defaultProps: TYPED_BLANKS },
    MuiMenuItem: {
      styleOverrides: {
        root: {
          display: 'flex',
          gap: 12,
          fontSize: typography.body2.fontSize,
          fontWeight: 600,
          color: palette.text.secondary,
          ...pointedAt,
        },
      },
    },
    MuiListItemButton: { styleOverrides: { root: pointedAt } },
    MuiCssBaseline: {
      styleOverrides: {
        '*': { margin: 0, padding: 0, boxSizing: 'border-box' },
        html: { width: '100%', height: '100%', WebkitOverflowScrolling: 'touch' },
        'body, #root': { width: '100%', height: '100%' },
        '@media print': {
          // Otherwise an empty sheet of paper follows.
          'html, body': { height: 'auto' },
          // What floats over the window would lie over every page.
          '.MuiFab-root, .MuiSnackbar-root': { display: 'none !important' },
        },
        body: typography.body2 as CSSObject,
        'input[type=number]': {
          MozAppearance: 'textfield',
          '&::-webkit-outer-spin-button, &::-webkit-inner-spin-button': { WebkitAppearance: 'none' },
        },
        img: { display: 'block', maxWidth: '100%' },
        // On its page, a video may fill a frame of another form.
        'video:fullscreen': { maxHeight: 'none !important', objectFit: 'contain !important' },
        // The library's own parts see to it themselves.
        '@media (prefers-reduced-motion: reduce)': {
          '*, ::before, ::after': { transition: 'none !important' },
        },
        // Where the system gives the colours, lines and grounds in other ones mark nothing.
        '@media (forced-colors: active)': {
          '[aria-current], [aria-selected=true], [aria-pressed=true]': {
            borderBottom: '4px solid !important',
          },
          // It would lie over that line in the colour of the ground.
          '.MuiTabs-indicator': { display: 'none' },
        },
      },
    },
  };
}
