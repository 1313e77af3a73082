import { Box, Stack, Typography } from '@mui/material';
import type { ReactNode } from 'react';
import document from './pictures/document.svg';
import unavailable from './pictures/unavailable.svg';

interface Props {
  label: string;
  title: ReactNode;
  /** What can be done with the item, at the right of its title. */
  action?: ReactNode;
  /** Below the title. */
  note?: string;
  children: ReactNode;
}

/** One item of a page: its title, and below it what is to be seen or heard. */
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
