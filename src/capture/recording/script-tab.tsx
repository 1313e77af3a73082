import { Box, IconButton, Pagination, Skeleton, Stack, Typography } from '@mui/material';
import useMediaQuery from '@mui/material/useMediaQuery';
import { useState } from 'react';
import type { MeetingScript } from '../../meetings/meeting-details.ts';
import { AppIcon } from '../../ui/app-icon.tsx';
import { HtmlContent } from '../../ui/html-content.tsx';
import { SteadyIconButton } from '../../ui/steady-button.tsx';

/** CSS variable with the height of the live page's header. */
export const HEADER_HEIGHT = '--header-height';

interface Props {
  meetingScript?: MeetingScript | null;
  /** Whether tabs stand above the script. */
  hasTabs: boolean;
}

/** The meeting type's script, a page at a time. */
export function ScriptTab({ meetingScript, hasTabs }: Props) {
  const [page, setPage] = useState(1);
  const isWide = useMediaQuery((theme) => theme.breakpoints.up('md'), { noSsr: true });
  const pages = meetingScript?.pages ?? [];
  // Height of all else that stands above and below the script.
  const taken = hasTabs ? 274 : 195;
  const pager = <ScriptPager page={page} count={pages.length} onChange={setPage} />;
  return (
    <Stack
      sx={{
        gap: 1.5,
        height: `calc(100dvh - ${taken}px - var(${HEADER_HEIGHT}))`,
        minHeight: 240,
      }}
    >
      {isWide && (
        <Typography variant="h3" component="h2">
          Script
        </Typography>
      )}
      {!isWide && pages.length > 0 && pager}
      <Box
        // The focus lets people turn and scroll the pages with the keyboard.
        tabIndex={0}
        sx={{
          flexGrow: 1,
          minHeight: 0,
          overflowY: 'auto',
          p: 2,
          border: 1,
          borderColor: 'greyBase.80',
          bgcolor: 'background.paper',
          borderRadius: 1,
        }}
      >
        {pages.length > 0 ? (
          <HtmlContent html={pages[page - 1] ?? ''} />
        ) : (
          <Typography sx={{ color: 'text.secondary' }}>No script available for this meeting type</Typography>
        )}
      </Box>
      {isWide && pager}
    </Stack>
  );
}

interface PagerProps {
  page: number;
  count: number;
  onChange: (page: number) => void;
}

function ScriptPager({ page, count, onChange }: PagerProps) {
  return (
    <Stack direction="row" sx={{ alignItems: 'center', justifyContent: 'center' }}>
      <SteadyIconButton
        size="small"
        aria-label="Go to first page"
        disabled={page === 1}
        onClick={() => onChange(1)}
      >
        <AppIcon icon="mdi:chevron-double-left" />
      </SteadyIconButton>
      <Pagination
        size="small"
        page={page}
        count={count}
        siblingCount={0}
        boundaryCount={1}
        onChange={(_, next) => onChange(next)}
      />
      <IconButton size="small" aria-label="Go to last page" onClick={() => onChange(Math.max(count, 1))}>
        <AppIcon icon="mdi:chevron-double-right" />
      </IconButton>
    </Stack>
  );
}

const textLines = (count: number) =>
  Array.from({ length: count }, (_, line) => (
    <Skeleton key={line} width={line === count - 1 ? '60%' : '100%'} />
  ));

export function ScriptSekeleton() {
  return (
    <Stack sx={{ gap: 3 }} aria-busy>
      <Skeleton variant="rounded" width={120} height={24} />
      <div>{textLines(5)}</div>
      <div>{textLines(8)}</div>
    </Stack>
  );
}
