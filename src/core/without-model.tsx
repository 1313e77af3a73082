import { Typography } from '@mui/material';
import { useAppConfig } from './policy-consent.ts';

/** Note on what plain rules do in a language model's place; hidden where the service has one. */
export function WithoutModel({ children }: { children: string }) {
  const { data } = useAppConfig();
  if (!data?.lacksLanguageModel) return null;
  return (
    <Typography variant="body2" sx={{ mb: 2, color: 'text.secondary' }}>
      {children} All else needs a language model, and none is set up.
    </Typography>
  );
}
