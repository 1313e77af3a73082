import { Box, CircularProgress } from '@mui/material';
import type { SxProps, Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import type { useSnippetThumbnail } from './snippets.ts';

interface Props {
  thumbnail: Pick<ReturnType<typeof useSnippetThumbnail>, 'data' | 'isLoading'>;
  alt: string;
  /** The picture's size. */
  sx: SxProps<Theme>;
  /** Shown over the middle of the picture. */
  children: ReactNode;
}

/** A snippet's thumbnail, or a grey area if it has none. */
export const SnippetPicture = ({ thumbnail, alt, sx, children }: Props) => (
  <Box
    sx={[
      {
        display: 'grid',
        gridTemplate: '100% / 100%',
        placeItems: 'center',
        borderRadius: 1,
        overflow: 'hidden',
        bgcolor: 'elevation.3',
        '& > *': { gridArea: '1 / 1' },
      },
      ...(Array.isArray(sx) ? sx : [sx]),
    ]}
  >
    {thumbnail.isLoading && <CircularProgress size={24} aria-label="Loading" />}
    {thumbnail.data && (
      <Box component="img" src={thumbnail.data} alt={alt} sx={{ width: 1, height: 1, objectFit: 'cover' }} />
    )}
    {children}
  </Box>
);
