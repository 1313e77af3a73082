import { Box, Skeleton, Stack, Tab, Tabs } from '@mui/material';
import { useState } from 'react';
import type { MeetingDetails } from '../../meetings/meeting-details.ts';
import { NoteCategories } from './note-categories.tsx';
import { ScriptTab } from './script-tab.tsx';

/** Window height below which the panes would be too low to work in. */
const LOW_WINDOW = '@media (max-height: 599.95px)';

const panel = (index: number, tab: number) => ({
  role: 'tabpanel',
  id: `meeting-panel-${index}`,
  'aria-labelledby': `meeting-tab-${index}`,
  hidden: tab !== index,
  sx: { pt: 2, [LOW_WINDOW]: { height: 600, overflowY: 'auto' } },
});

interface Props {
  details: MeetingDetails;
  isWide: boolean;
}

/**
 * Script and notes, side by side or, in windows that are too narrow for both, behind two tabs. Their places stay the
 * same, so that page, category and text stay as they are when the window changes or another type brings a script.
 */
export function TabControl({ details, isWide }: Props) {
  const [chosen, setChosen] = useState(0);
  const script = details.meetingScript;
  const hasTabs = Boolean(script) && !isWide;
  const hasNotes = Boolean(details.meetingNotes?.length);
  const tab = hasNotes ? chosen : 0;
  if (!hasTabs && chosen > 0) setChosen(0);
  return (
    <>
      {hasTabs && (
        <Tabs value={tab} onChange={(_, next) => setChosen(next)} variant="scrollable" aria-label="Meeting">
          <Tab label="Script" id="meeting-tab-0" aria-controls="meeting-panel-0" />
          {hasNotes && <Tab label="Database Notes" id="meeting-tab-1" aria-controls="meeting-panel-1" />}
        </Tabs>
      )}
      <Box
        sx={
          hasTabs
            ? undefined
            : {
                display: 'grid',
                gridTemplateColumns: script ? '5fr 7fr' : '1fr',
                gap: 3,
                '& > *': { minWidth: 0 },
              }
        }
      >
        {script && (
          <Box {...(hasTabs && panel(0, tab))}>
            <ScriptTab meetingScript={script} hasTabs={hasTabs} />
          </Box>
        )}
        <Box {...(hasTabs && panel(1, tab))}>
          <NoteCategories details={details} />
        </Box>
      </Box>
    </>
  );
}

export function TabControlSkeleton() {
  return (
    <Stack sx={{ gap: 2 }} aria-busy>
      <Stack direction="row" sx={{ gap: 2 }}>
        <Skeleton variant="rounded" width={80} height={32} />
        <Skeleton variant="rounded" width={140} height={32} />
      </Stack>
      <Skeleton width={160} height={32} />
      {Array.from({ length: 4 }, (_, block) => (
        <Skeleton key={block} variant="rounded" height={96} />
      ))}
    </Stack>
  );
}
