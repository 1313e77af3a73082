import { CircularProgress, Paper, Stack, Typography } from '@mui/material';
import { useQuery, useQueryClient } from '@tanstack/react-query';
import { useEffect } from 'react';
import { useSearchParams } from 'react-router';
import { getSafeRedirectUrl } from '../core/app-addresses.ts';
import { Page } from '../core/page.tsx';
import { Logger } from '../ui/logger.ts';
import { CONSENT_OUTCOMES } from './consent-answers.ts';
import { parseOAuthState, registerOAuth } from './oauth-state.ts';
import { connectionLists } from './team-integrations.ts';

const READING_MS = 2000;

/** Page to which an outside system's consent page leads, with a code for the service or with a refusal. */
export function OAuthCallback() {
  const [query] = useSearchParams();
  const queryClient = useQueryClient();
  const state = parseOAuthState(query.get('state'));
  const isRefused = !state || query.has('error');

  // The code works once, so it is never sent again, however often this page is drawn.
  const { isPending, isError } = useQuery({
    queryKey: ['oauth-registration', query.toString()],
    queryFn: async () => {
      await registerOAuth(state ?? {}, window.location.href);
      return true;
    },
    enabled: !isRefused,
    retry: false,
    staleTime: 'static',
  });
  const isLoading = !isRefused && isPending;
  const outcome = isRefused ? 'refused' : isError ? 'failed' : 'linked';

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the outcome is there
  useEffect(() => {
    if (isLoading) return;
    if (isRefused) Logger.error(`No consent: ${query.get('error') ?? 'unknown'}`);
    for (const queryKey of connectionLists(state?.teamId ?? '')) queryClient.invalidateQueries({ queryKey });
    // Replaces this page, so that Back doesn't lead to it.
    const goBack = () => window.location.replace(getSafeRedirectUrl(state?.originUrl ?? ''));
    const timer = setTimeout(goBack, READING_MS);
    return () => clearTimeout(timer);
  }, [isLoading]);

  return (
    <Page title="Connecting">
      <Stack sx={{ minHeight: '100vh', alignItems: 'center', justifyContent: 'center', p: 2 }}>
        <Paper variant="outlined" sx={{ width: '100%', maxWidth: 480, p: 4, textAlign: 'center' }}>
          {isLoading ? (
            <CircularProgress aria-label="Connecting" />
          ) : (
            <Typography role="status">
              {CONSENT_OUTCOMES[outcome]}
              <br />
              We will automatically redirect you
            </Typography>
          )}
        </Paper>
      </Stack>
    </Page>
  );
}
