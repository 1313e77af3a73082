/** Style of a name in a table's row with another line below it: two lines, or one where large text leaves no room for more. */
export const TWO_LINES = {
  display: '-webkit-box',
  WebkitLineClamp: '2',
  WebkitBoxOrient: 'vertical',
  maxHeight: 'round(down, 68px - 1lh, 1lh)',
  overflow: 'hidden',
  overflowWrap: 'anywhere',
  whiteSpace: 'normal',
} as const;
