import { Stack, Typography } from '@mui/material';
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Layout } from '../ui/layout.tsx';
import { Loading } from '../ui/loading.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { ServiceError } from './api/errors.ts';
import { NoPermissionFallback } from './no-permission-fallback.tsx';

interface Props<Opened> {
  query: UseQueryResult<Opened>;
  /** Kind of the record at the beginning of a sentence: "Meeting type". */
  subject: string;
  children: (opened: Opened) => ReactNode;
}

/** Page about one record once it has been read; otherwise the reason why there is nothing to see. */
export function OpenedRecord<Opened>({ query, subject, children }: Props<Opened>) {
  const { data, error, isFetching, refetch } = query;
  if (data !== undefined) return children(data);
  return (
    <Layout>
      {isFetching ? (
        <Loading sx={{ my: 16 }} />
      ) : (
        <NotOpened error={error} subject={subject} onRetry={refetch} />
      )}
    </Layout>
  );
}

interface NotOpenedProps {
  error: Error | null;
  subject: string;
  onRetry: () => void;
}

function NotOpened({ error, subject, onRetry }: NotOpenedProps) {
  const status = error instanceof ServiceError ? error.status : undefined;
  const name = subject.toLowerCase();
  if (status === 403) return <NoPermissionFallback />;
  if (status !== 404) return <NotLoaded message={`The ${name} couldn't be loaded.`} onRetry={onRetry} />;
  return (
    <Stack sx={{ gap: 1, py: 8, px: 2, textAlign: 'center' }}>
      <Typography variant="h2" component="h1">
        {subject} not found
      </Typography>
      <Typography color="textSecondary">The {name} you are looking for does not exist.</Typography>
    </Stack>
  );
}
