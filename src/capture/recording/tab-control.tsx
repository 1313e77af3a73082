import { Box, Skeleton, Stack, Tab, Tabs } from '@mui/material';
import { useState } from 'react';
import type { MeetingDetails } from '../../meetings/meeting-details.ts';
import { NoteCategories } from './note-categories.tsx';
import { ScriptTab } from './script-tab.tsx';

/** Window height below which the panes would be too low to work in. */
const LOW_WINDOW = '@media (max-height: 599.95px)';

/** Script and notes in one pane with tabs, for windows that are too narrow for both. */
export function TabControl({ details }: { details: MeetingDetails }) {
  const hasNotes = Boolean(details.meetingNotes?.length);
  const [chosen, setChosen] = useState(0);
  const tab = hasNotes ? chosen : 0;
  return (
    <Box>
      <Tabs value={tab} onChange={(_, next) => setChosen(next)} variant="scrollable" aria-label="Meeting">
        <Tab label="Script" id="meeting-tab-0" aria-controls="meeting-panel-0" />
        {hasNotes && <Tab label="Database Notes" id="meeting-tab-1" aria-controls="meeting-panel-1" />}
      </Tabs>
      {[
        <ScriptTab key="script" meetingScript={details.meetingScript} />,
        <NoteCategories key="notes" details={details} />,
      ].map((panel, index) => (
        <Box
          key={panel.key}
          role="tabpanel"
          id={`meeting-panel-${index}`}
          aria-labelledby={`meeting-tab-${index}`}
          hidden={tab !== index}
          sx={{ pt: 2, [LOW_WINDOW]: { height: 600, overflowY: 'auto' } }}
        >
          {panel}
        </Box>
      ))}
    </Box>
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
