import { styled } from '@mui/material/styles';

/** Keeps a name on one line and cuts it with an ellipsis where its place ends. */
export const OverflowSpan = styled('span')({
  display: 'inline-block',
  maxWidth: '100%',
  overflow: 'hidden',
  textOverflow: 'ellipsis',
  whiteSpace: 'nowrap',
  verticalAlign: 'bottom',
});
