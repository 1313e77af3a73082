import { Box, Paper, Skeleton, Stack } from '@mui/material';
import { IntelligenceSkeleton } from '../chat/noterra-intelligence-tab.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { MEDIA_HEIGHT } from './media-content.tsx';
import { Columns } from './review-columns.tsx';

function Blocks({ sizes }: { sizes: [number, number][] }) {
  return (
    <Stack direction="row" spacing={1} sx={{ flexWrap: 'wrap' }}>
      {sizes.map(([width, height], index) => (
        <Skeleton key={index} animation={false} variant="rounded" width={width} height={height} />
      ))}
    </Stack>
  );
}

function SummarySkeleton() {
  return (
    <Paper variant="outlined" sx={{ p: 2 }}>
      <Stack spacing={1}>
        {[100, 250, 200, 200, 220].map((width, index) => (
          <Skeleton key={index} variant="text" width={width} height={30} />
        ))}
      </Stack>
    </Paper>
  );
}

/** Placeholder with the page's shape while the meeting is loading. */
export function ReviewSkeleton() {
  const isWide = useResponsive('up', 'lg');
  const tabs = (count: number) => <Blocks sizes={Array(count).fill([100, 36])} />;
  return (
    <Box aria-busy aria-label="Loading">
      <Stack direction="row" sx={{ justifyContent: 'space-between', flexWrap: 'wrap', gap: 1, mb: 2 }}>
        <Skeleton animation={false} width={300} height={40} />
        <Blocks
          sizes={[
            [160, 36],
            [160, 36],
            [36, 36],
            [36, 36],
          ]}
        />
      </Stack>
      <Columns
        left={
          <Stack spacing={2}>
            <Skeleton variant="rounded" height={MEDIA_HEIGHT} />
            {tabs(isWide ? 3 : 6)}
            <SummarySkeleton />
          </Stack>
        }
        right={
          <Stack spacing={2}>
            {tabs(3)}
            <IntelligenceSkeleton />
          </Stack>
        }
      />
    </Box>
  );
}
