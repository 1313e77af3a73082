import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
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

export const DocumentPicture = () => <Picture src={document} />;
export const UnavailablePicture = () => <Picture src={unavailable} />;
