import { Stack, Typography } from '@mui/material';
import { AppIcon } from '../app-icon.tsx';
import { PASSWORD_RULES } from './password-rules.ts';

interface Props {
  password: string;
  /** Further hints, each with whether it is met. */
  more?: [hint: string, isMet: boolean][];
}

/** The rules for a new password, checked off while it is typed. */
export function PasswordHints({ password, more = [] }: Props) {
  const hints = [
    ...PASSWORD_RULES.map(({ hint, pattern }) => [hint, pattern.test(password)] as const),
    ...more,
  ];
  return (
    <Stack component="ul" sx={{ gap: 0.5, m: 0, p: 0, listStyle: 'none' }}>
      {hints.map(([hint, isMet]) => (
        <Stack key={hint} component="li" direction="row" sx={{ gap: 1, alignItems: 'center' }}>
          <AppIcon
            icon={isMet ? 'mdi:check-circle' : 'mdi:check-circle-outline'}
            aria-label={isMet ? 'Done:' : 'Open:'}
            role="img"
            sx={{ color: isMet ? 'success.dark' : 'greyBase.80' }}
          />
          <Typography variant="body2">{hint}</Typography>
        </Stack>
      ))}
    </Stack>
  );
}
