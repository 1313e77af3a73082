import Box from '@mui/material/Box';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { ServiceError } from '../core/api/errors.ts';
import { PageSpinner } from '../core/guards.tsx';
import { Page } from '../core/page.tsx';
import { type PublicPage, publicPageQuery, type SharedPageIds } from '../sharing/public-pages.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PageHeading, PageLayout } from './page-layout.tsx';
import { LinkExpired, PageNotFound } from './page-notices.tsx';
import { PublicItemCard } from './public-item-card.tsx';
import { readExpiry, useIsOver } from './share-token.ts';

/** A submittal as people outside the team see it, for as long as their link lasts. */
export function ExternalSharablePage() {
  const { teamId = '', referenceId = '' } = useParams();
  const [query] = useSearchParams();
  const token = query.get('token') ?? '';
  const expiry = readExpiry(token);
  const [isOverAtOnce] = useState(() => !expiry || expiry < Date.now());
  if (!expiry || isOverAtOnce) return <PageNotFound isPublic />;
  return <SharedPage key={token} ids={{ teamId, referenceId, token }} expiry={expiry} />;
}

function SharedPage({ ids, expiry }: { ids: SharedPageIds; expiry: number }) {
  const isOver = useIsOver(expiry);
  const { data: page, error, refetch } = useQuery({ ...publicPageQuery(ids), enabled: !isOver });
  const isRefused = error instanceof ServiceError && error.status !== undefined && error.status < 500;
  if (isOver) return <LinkExpired />;
  if (isRefused || (page && page.referenceId !== ids.referenceId)) return <PageNotFound isPublic />;
  if (page) return <PageContent page={page} ids={ids} />;
  if (!error) return <PageSpinner />;
  return (
    <Box sx={{ pt: 16 }}>
      <NotLoaded message="This page couldn't be loaded. Please check your connection." onRetry={refetch} />
    </Box>
  );
}

function PageContent({ page, ids }: { page: PublicPage; ids: SharedPageIds }) {
  const isStacked = page.layoutId === 'stacked';
  return (
    <Page title={page.title}>
      <Box component="main" sx={{ maxWidth: '8.5in', mx: 'auto' }}>
        <Stack sx={{ gap: 4, px: { xs: 2, md: 0 }, py: 4 }}>
          <PageHeading {...page} />
          <PageLayout
            layoutId={page.layoutId}
            items={page.datasources}
            splitFrom="lg"
            sx={isStacked ? { px: { md: 12 } } : undefined}
            renderItem={(item) => <PublicItemCard key={item.$id} ids={ids} item={item} />}
          />
        </Stack>
      </Box>
    </Page>
  );
}
