import { Box, Button, Link, Stack, Typography } from '@mui/material';
import { useEffect, useState } from 'react';
import type { FallbackProps } from 'react-error-boundary';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { formatErrorCode } from './api/error-texts.ts';
import { resetApplication } from './logout.ts';
import { whenWorkEnds } from './ongoing-work.ts';
import { allowReload, canReload, PageLoadError, shouldReload } from './page-loading.ts';
import { queryClient } from './query-client.ts';
import { settings } from './settings.ts';

/** Message in place of a screen that can't be drawn. */
export function ErrorFallback({ error, resetErrorBoundary }: FallbackProps) {
  const { showAlert } = useAlertContext();
  const leave = (go: () => unknown) => async () => {
    if (await canReload()) await go();
    else showAlert(formatErrorCode('no_connection'), 'error');
  };
  const tryAgain = () => {
    allowReload();
    // The data may be what can't be drawn, so it is read again.
    queryClient.removeQueries({ type: 'inactive' });
    resetErrorBoundary();
  };
  const [isTold, setIsTold] = useState(!(error instanceof PageLoadError));
  useEffect(() => {
    if (!(error instanceof PageLoadError)) return undefined;
    error.forget();
    let isShown = true;
    const reload = async () => {
      const isDue = isShown && (await shouldReload()) && isShown;
      if (isDue) window.location.reload();
      return isDue;
    };
    void reload().then(async (isReloading) => {
      if (isReloading) return;
      setIsTold(true);
      // A recording on the page before may still be ending, which forbids a reload.
      await whenWorkEnds();
      await reload();
    });
    // Nobody needs to press a button once the connection is back.
    window.addEventListener('online', reload);
    return () => {
      isShown = false;
      window.removeEventListener('online', reload);
    };
  }, [error]);
  if (!isTold) return null;
  if (error instanceof PageLoadError) {
    return (
      <Box role="alert" sx={{ py: 8 }}>
        <NotLoaded
          message={`${error.message} Please check your connection and try again.`}
          onRetry={leave(tryAgain)}
        />
      </Box>
    );
  }
  return (
    <Stack
      role="alert"
      spacing={1.5}
      sx={{ minHeight: '100%', p: 2, alignItems: 'center', justifyContent: 'center', textAlign: 'center' }}
    >
      <AppIcon icon="codicon:error" width={125} height={125} sx={{ color: 'error.light' }} />
      <Typography variant="h1">
        Whoops! <br />
        Something went wrong :(
      </Typography>
      <Typography variant="subtitle1">{error instanceof Error ? error.message : String(error)}</Typography>
      <Typography>
        Please try again later or contact <Link href={`mailto:${settings.supportEmail}`}>support</Link>
      </Typography>
      <Stack spacing={3} sx={{ pt: 2.5 }}>
        <Button variant="contained" onClick={tryAgain}>
          Try again
        </Button>
        <Button onClick={leave(resetApplication)}>Reset Application</Button>
      </Stack>
    </Stack>
  );
}
