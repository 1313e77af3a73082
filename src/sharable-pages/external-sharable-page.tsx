import { Box, Button, Stack } from '@mui/material';
import { type UseQueryResult, useQuery } from '@tanstack/react-query';
import { useEffect, useState } from 'react';
import { useParams, useSearchParams } from 'react-router';
import type { BrandingLayoutHtml } from '../branding/branding.ts';
import { BrandedContent } from '../branding/branding-frame.tsx';
import { isFinal, ServiceError } from '../core/api/errors.ts';
import { isDesktopApp } from '../core/desktop-form.ts';
import { PageSpinner } from '../core/guards.tsx';
import { Page } from '../core/page.tsx';
import {
  type ExternalPage,
  externalLayoutQuery,
  externalPageQuery,
  type SharedPageIds,
} from '../sharing/external-pages.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { SCROLLS_AWAY_WHEN_LOW } from '../ui/low-window.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { useGoBack } from '../ui/use-go-back.ts';
import { useNow } from '../ui/use-now.ts';
import { ExternalMediaCard } from './external-media-card.tsx';
import { PageHeading, PageLayout } from './page-layout.tsx';
import { LinkExpired, PageNotFound } from './page-notices.tsx';
import { readExpiry } from './share-token.ts';

/** A submittal as people outside the team see it, until their link expires. */
export const ExternalSharablePage = () => (
  <>
    {isDesktopApp && <WayBack />}
    <LinkedPage />
  </>
);

/**
 * Button back to the application. Members open the page in the desktop application's only window, which has
 * no browser buttons.
 */
function WayBack() {
  const goBack = useGoBack();
  return (
    <Box
      sx={{
        position: 'sticky',
        top: 0,
        zIndex: 'appBar',
        p: 1,
        bgcolor: 'background.default',
        ...SCROLLS_AWAY_WHEN_LOW,
      }}
    >
      <Button color="grey" startIcon={<AppIcon icon="mdi:arrow-left" />} onClick={goBack}>
        Back
      </Button>
    </Box>
  );
}

function LinkedPage() {
  const { teamId = '', referenceId = '' } = useParams();
  const [query] = useSearchParams();
  const token = query.get('token') ?? '';
  const expiry = readExpiry(token);
  const [isOverAtOnce] = useState(() => !expiry || expiry < Date.now());
  if (!expiry || isOverAtOnce) return <PageNotFound isPublic />;
  return <SharedPage key={token} ids={{ teamId, referenceId, token }} expiry={expiry} />;
}

function SharedPage({ ids, expiry }: { ids: SharedPageIds; expiry: number }) {
  const isOver = useNow([expiry]) >= expiry;
  const { data: page, error, refetch } = useQuery({ ...externalPageQuery(ids), enabled: !isOver });
  const layout = useQuery({ ...externalLayoutQuery(ids), enabled: !isOver });
  const retry = () => Promise.all([refetch(), !layout.data && layout.refetch()]);
  const isRefused = isFinal(error) || (error instanceof ServiceError && error.status === 401);
  if (isOver) return <LinkExpired />;
  if (isRefused || (page && page.referenceId !== ids.referenceId)) return <PageNotFound isPublic />;
  // Waits for the layout too, so that the page doesn't move when its header appears.
  if (page && !layout.isLoading) return <PageContent page={page} ids={ids} layout={layout} />;
  if (!error) return <PageSpinner />;
  return (
    <Box sx={{ pt: 16 }}>
      <NotLoaded message="This page couldn't be loaded. Please check your connection." onRetry={retry} />
    </Box>
  );
}

interface ContentProps {
  page: ExternalPage;
  ids: SharedPageIds;
  layout: UseQueryResult<BrandingLayoutHtml>;
}

function PageContent({ page, ids, layout: { data: branding, isError } }: ContentProps) {
  const { showAlert } = useAlertContext();
  const isUnframed = isError && !branding;
  useEffect(() => {
    if (isUnframed) showAlert('Error fetching branding layout', 'error');
  }, [isUnframed, showAlert]);
  const isStacked = page.layoutId === 'stacked';
  return (
    <Page title={page.title}>
      <Stack
        sx={{
          maxWidth: '8.5in',
          minHeight: '100vh',
          mx: 'auto',
          bgcolor: 'background.paper',
          '@media print': { minHeight: 0 },
        }}
      >
        <BrandedContent branding={branding}>
          <Stack component="main" sx={{ gap: 4, flexGrow: 1, px: { xs: 2, sm: 4 }, py: 4 }}>
            <PageHeading {...page} />
            <PageLayout
              layoutId={page.layoutId}
              items={page.datasources}
              splitFrom="lg"
              sx={isStacked ? { px: { md: 8 } } : undefined}
              keyOf={({ $id }) => $id}
              renderItem={(item) => <ExternalMediaCard ids={ids} item={item} look={branding?.document} />}
            />
          </Stack>
        </BrandedContent>
      </Stack>
    </Page>
  );
}
