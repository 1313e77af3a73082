import { styled } from '@mui/material/styles';

/** Text on one line, cut with an ellipsis. */
export const OverflowSpan = styled('span')({
  display: 'inline-block',
  maxWidth: '100%',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  verticalAlign: 'bottom',
});
