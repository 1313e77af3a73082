import { Alert, Box, Stack } from '@mui/material';
import { useParams, useSearchParams } from 'react-router';
import { type BrandingLayoutHtml, useBrandingLayout } from '../branding/branding.ts';
import { BrandedContent } from '../branding/branding-frame.tsx';
import { isFinal } from '../core/api/errors.ts';
import { PageSpinner } from '../core/guards.tsx';
import { Page } from '../core/page.tsx';
import { datasourceKey, type SharablePageRecord, useGetSharablePage } from '../sharing/sharable-pages.ts';
import { NotLoaded } from '../ui/not-loaded.tsx';
import { PageItemCard } from './page-item-card.tsx';
import { matchItems, useMeetingsOfPage } from './page-items.ts';
import { PageHeading, PageLayout } from './page-layout.tsx';
import { PageNotFound, PageNotRead } from './page-notices.tsx';

/** A submittal as the team's members see it. */
export function ViewSharablePage() {
  const { teamId = '', referenceId } = useParams();
  const [query] = useSearchParams();
  const meetingId = query.get('referenceMeetingId') ?? undefined;
  const list = useGetSharablePage({ teamId, meetingId, config: { refetchOnMount: 'always' } });
  const page = list.data?.sharablePages.find((each) => each.referenceId === referenceId);
  const { data: branding, isLoading, refetch: readBranding } = useBrandingLayout(teamId);
  const retry = () => Promise.all([list.refetch(), !branding && readBranding()]);
  // Waits for the layout too, so that the page doesn't move when its header appears.
  if (page && !isLoading) return <PageView {...{ teamId, page, branding }} />;
  if (page || list.isFetching) return <PageSpinner />;
  return list.isError && !isFinal(list.error) ? <PageNotRead onRetry={retry} /> : <PageNotFound />;
}

interface ItemsProps {
  teamId: string;
  page: SharablePageRecord;
}

function PageView({ teamId, page, branding }: ItemsProps & { branding?: BrandingLayoutHtml }) {
  return (
    <Page title={page.title}>
      <BrandedContent branding={branding} place=" within the iframe">
        <Stack sx={{ gap: 4, px: { xs: 2, md: 8 }, pt: 2, pb: 3 }}>
          <PageHeading {...page} />
          <PageItems teamId={teamId} page={page} />
        </Stack>
      </BrandedContent>
    </Page>
  );
}

function PageItems({ teamId, page }: ItemsProps) {
  const { meetings, isLoading, error, retry } = useMeetingsOfPage(teamId, page.meetingIds);
  if (isLoading) return <PageSpinner />;
  if (error) return <NotLoaded message="The submittal's items couldn't be loaded." onRetry={retry} />;
  const { items, missing } = matchItems(page, meetings);
  return (
    <Box sx={{ width: 1, maxWidth: page.layoutId === 'stacked' ? '8.5in' : undefined, mx: 'auto' }}>
      {missing.length > 0 && (
        <Alert severity="info" sx={{ mb: 3 }}>
          {missing.length === 1 ? '1 item is' : `${missing.length} items are`} no longer available.
        </Alert>
      )}
      <PageLayout
        layoutId={page.layoutId}
        items={items}
        keyOf={datasourceKey}
        renderItem={(item, _, isNarrow) => <PageItemCard {...{ teamId, item, isNarrow }} />}
      />
    </Box>
  );
}
