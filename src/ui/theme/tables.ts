import type { Theme } from '@mui/material/styles';
import type { Controls } from './names.ts';

/** Styles of tables, their page buttons, and tabs. */
export function tables({ palette, typography }: Theme): Controls {
  const quiet = { fontWeight: 600, color: palette.text.secondary };
  return {
    MuiTableCell: { styleOverrides: { root: { padding: '16px 24px', borderBottom: 0 } } },
    MuiTableRow: {
      styleOverrides: { root: { '&.MuiTableRow-hover:hover': { backgroundColor: palette.elevation[3] } } },
    },
    MuiTableSortLabel: {
      styleOverrides: {
        root: { height: 16, padding: 0, fontSize: typography.body2.fontSize, ...quiet },
        icon: { width: 14, height: 14 },
      },
    },
    MuiPaginationItem: { styleOverrides: { outlined: { margin: 0, borderRadius: 0, ...quiet } } },
    MuiTabs: {
      styleOverrides: {
        indicator: { height: 4, borderRadius: '100px 100px 0 0' },
      },
    },
    MuiTabScrollButton: {
      styleOverrides: {
        root: {
          '&.Mui-disabled': { opacity: 0.3 },
          // Both arrows stand behind the tabs and keep their room: when the strip changes its width, it jumps back to
          // the chosen tab.
          '&.MuiTabScrollButton-horizontal': { order: 1, width: 32 },
        },
      },
    },
    MuiTab: {
      defaultProps: { iconPosition: 'start' },
      styleOverrides: {
        root: {
          flexDirection: 'row',
          gap: 8,
          minHeight: 48,
          paddingTop: 12,
          paddingBottom: 12,
          '& > .MuiTab-icon': { margin: 0 },
          '&.Mui-focusVisible': { outlineOffset: -2 },
        },
      },
    },
  };
}
