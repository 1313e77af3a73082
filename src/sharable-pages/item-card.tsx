import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import type { DocumentLook } from '../branding/branding.ts';
import { toFontFamily } from '../branding/branding-tables.ts';
import document from './pictures/document.svg';
import unavailable from './pictures/unavailable.svg';

interface Props {
  label: string;
  title: ReactNode;
  /** Buttons to the right of the title. */
  action?: ReactNode;
  /** Text below the title. */
  note?: string;
  children: ReactNode;
}

/** Frame of a page's item: its title and, below it, its content. */
export function ItemCard({ label, title, action, note, children }: Props) {
  return (
    <Stack component="article" aria-label={label} sx={{ gap: 1, minWidth: 0 }}>
      <Stack
        direction="row"
        sx={{ alignItems: 'center', justifyContent: 'space-between', minHeight: 40, gap: 1 }}
      >
        {title}
        {action}
      </Stack>
      {note && (
        <Typography variant="body2" sx={{ mt: -0.5, color: 'text.secondary' }}>
          {note}
        </Typography>
      )}
      <Box sx={{ border: 1, borderColor: 'divider', borderRadius: 1, overflow: 'hidden' }}>{children}</Box>
    </Stack>
  );
}

const Picture = ({ src }: { src: string }) => (
  <Box component="img" alt="" src={src} sx={{ display: 'block', width: 1 }} />
);

const LINES = 'repeating-linear-gradient(currentColor 0 4px, transparent 4px 12px)';

/** Picture of a document: a page in the team's colours and fonts, once these were chosen. */
export function DocumentPicture({ title, look }: { title: string; look?: DocumentLook }) {
  if (!look) return <Picture src={document} />;
  const { background, color, font, headingFont } = look;
  return (
    <Box aria-hidden sx={{ display: 'flex', aspectRatio: '16 / 9', pt: '6%', bgcolor: '#F4F3F1' }}>
      <Stack
        sx={{
          width: 0.5,
          mx: 'auto',
          p: '5%',
          gap: 1,
          overflow: 'hidden',
          border: '1px solid #CCCBCC',
          borderBottom: 0,
          background,
          color,
        }}
      >
        <Box
          sx={{
            flexShrink: 0,
            display: '-webkit-box',
            WebkitLineClamp: '2',
            WebkitBoxOrient: 'vertical',
            overflow: 'hidden',
            overflowWrap: 'anywhere',
            fontFamily: toFontFamily(headingFont),
            fontWeight: 700,
          }}
        >
          {title}
        </Box>
        <Box sx={{ fontFamily: toFontFamily(font), fontSize: 12 }}>PDF document</Box>
        <Box sx={{ flexGrow: 1, opacity: 0.25, background: LINES }} />
      </Stack>
    </Box>
  );
}
export const UnavailablePicture = () => <Picture src={unavailable} />;
