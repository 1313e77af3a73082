import CircularProgress from '@mui/material/CircularProgress';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import type { UseQueryResult } from '@tanstack/react-query';
import type { ReactNode } from 'react';
import { Layout } from '../ui/layout.tsx';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { isNotFound } from './api/errors.ts';

interface Props<Opened> {
  query: UseQueryResult<Opened>;
  /** What is opened, as a sentence begins with it: "Meeting type". */
  subject: string;
  children: (opened: Opened) => ReactNode;
}

/** A page about one record, once that is read: one that is gone is told from one that couldn't be read. */
export function OpenedRecord<Opened>({ query, subject, children }: Props<Opened>) {
  const { data, error, isFetching, refetch } = query;
  if (data !== undefined) return children(data);
  return (
    <Layout>
      {isFetching ? (
        <CircularProgress aria-label="Loading" sx={{ display: 'block', mx: 'auto', my: 16 }} />
      ) : isNotFound(error) ? (
        <Stack sx={{ gap: 1, py: 8, px: 2, textAlign: 'center' }}>
          <Typography variant="h2" component="h1">
            {subject} not found
          </Typography>
          <Typography color="textSecondary">
            The {subject.toLowerCase()} you are looking for does not exist.
          </Typography>
        </Stack>
      ) : (
        <NotLoaded message={`The ${subject.toLowerCase()} couldn't be loaded.`} onRetry={refetch} />
      )}
    </Layout>
  );
}
