import type { SxProps, Theme } from '@mui/material/styles';

/** Style of the toolbar above the editing area. */
export const toolbarStyle = {
  display: 'flex',
  alignItems: 'center',
  gap: { xs: 0, md: 1 },
  minHeight: 49,
  p: 0.5,
  bgcolor: 'background.paper',
  border: 1,
  borderBottom: 0,
  borderColor: 'grey.400',
  borderRadius: '8px 8px 0 0',
} satisfies SxProps<Theme>;

/** Style of the editing area and its content. */
export const contentStyle = (disabled: boolean): SxProps<Theme> => ({
  overflowY: 'auto',
  border: 1,
  borderColor: 'grey.400',
  borderRadius: disabled ? 1 : '0 0 8px 8px',
  bgcolor: disabled ? 'background.default' : 'background.paper',
  // Whoever may not edit it reads it.
  ...(disabled && { color: 'text.secondary', cursor: 'not-allowed' }),

  '& .ProseMirror': {
    minHeight: '100%',
    px: 2,
    py: 1,
    outline: 'none',
    typography: 'body2',
    ...(disabled && { pointerEvents: 'none', userSelect: 'none' }),
  },
  '& .ProseMirror > *': { my: 1 },
  '& h1': { typography: 'h1' },
  '& h2': { typography: 'h2' },
  '& h3': { typography: 'h3' },
  '& ul, & ol': { pl: 3 },
  '& li > p': { my: 0.5 },
  '& blockquote': { mx: 0, pl: 2, borderLeft: '3px solid', borderColor: 'grey.400' },
  '& p.is-editor-empty:first-of-type::before': {
    content: 'attr(data-placeholder)',
    color: 'text.secondary',
    float: 'left',
    height: 0,
    pointerEvents: 'none',
  },

  '& .tableWrapper': { overflowX: 'auto' },
  '& table': { width: '100%', tableLayout: 'fixed', borderCollapse: 'collapse' },
  '& th, & td': {
    position: 'relative',
    minWidth: '1em',
    px: 1,
    py: 0.5,
    verticalAlign: 'top',
    border: 1,
    borderColor: 'grey.400',
  },
  '& th': { fontWeight: 'bold', textAlign: 'left', bgcolor: 'elevation.2' },
  '& .selectedCell': { bgcolor: 'purpleBase.98' },
  '& .column-resize-handle': {
    position: 'absolute',
    top: 0,
    right: -2,
    bottom: 0,
    width: 4,
    bgcolor: 'primary.main',
    pointerEvents: 'none',
  },
  '& .resize-cursor': { cursor: 'col-resize' },
});
