import { Typography } from '@mui/material';
import { useAppConfig } from './policy-consent.ts';

/** Note on what a service of one's own computer can't do; hidden where another one answers. */
export function LocalNote({ children }: { children: string }) {
  const { data } = useAppConfig();
  if (!data?.playsOutside) return null;
  return (
    <Typography component="span" variant="body2" sx={{ display: 'block', color: 'text.secondary' }}>
      {children}
    </Typography>
  );
}
