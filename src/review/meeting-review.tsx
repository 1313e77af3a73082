import Stack from '@mui/material/Stack';
import { useState } from 'react';
import { MediaProvider } from '../media/media-context.tsx';
import { TranscriptTab } from '../media/transcript-tab.tsx';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import type { NoteDrafts } from '../notes/note-drafts.ts';
import type { useSaveNotes } from '../notes/use-save-notes.ts';
import { type PageTab, TabSet } from '../ui/tab-set.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { AttachmentsTab } from './attachments-tab.tsx';
import { MediaContent } from './media-section.tsx';
import { MeetingHeader } from './meeting-header.tsx';
import { NotesTab } from './notes-tab.tsx';
import { Columns } from './review-columns.tsx';
import { SummaryTab } from './summary-tab.tsx';
import { useMeetingPostHog } from './use-meeting-tracking.ts';

/** The tabs' names in product analytics, by their index. */
const TAB_TRACKING_MAP: Record<number, string> = {
  1: 'database_notes',
  2: 'transcript',
  5: 'attachments',
};

interface Props {
  details: MeetingDetails;
  drafts: NoteDrafts;
  saving: ReturnType<typeof useSaveNotes>;
  readOnly: boolean;
}

/** The full page: the recording with its tabs, and beside it what came of the meeting. */
export function MeetingReview({ details, drafts, saving, readOnly }: Props) {
  const { meeting, meetingNotes, speechData } = details;
  const isWide = useResponsive('up', 'lg');
  const [leftTab, setLeftTab] = useState(0);
  const [rightTab, setRightTab] = useState(1);
  const { trackTabViewed } = useMeetingPostHog({ teamId: meeting.teamId, meetingId: meeting.$id });
  const selectRightTab = (index: number) => {
    setRightTab(index);
    const name = TAB_TRACKING_MAP[index];
    if (name) trackTabViewed(name);
  };

  const notes = <NotesTab {...{ details, drafts, saving, readOnly }} />;
  const transcript = <TranscriptTab meeting={meeting} speechData={speechData ?? []} />;

  const summary = <SummaryTab details={details} readOnly={readOnly} saveDrafts={saving.saveDrafts} />;
  const attachments = <AttachmentsTab meeting={meeting} readOnly={readOnly} />;

  const rightTabs: PageTab[] = [
    ...(meetingNotes ? [{ index: 1, label: 'Database Notes', content: notes }] : []),
    { index: 2, label: 'Transcript', content: transcript },
    { index: 5, label: 'Attachments', content: attachments },
  ];
  const narrowTabs: PageTab[] = [
    { index: 1, label: 'Transcript', content: transcript },
    ...(meetingNotes ? [{ index: 5, label: 'Database Notes', content: notes }] : []),
    { index: 8, label: 'Attachments', content: attachments },
  ];
  const leftTabs: PageTab[] = [
    { index: 0, label: 'Summary', content: summary },
    ...(isWide ? [] : narrowTabs),
  ];

  return (
    <MediaProvider>
      <MeetingHeader meeting={meeting} />
      <Columns
        left={
          <Stack spacing={2}>
            <MediaContent meeting={meeting} />
            <TabSet
              id="meeting-history-media"
              label="meeting-history-media-tabs"
              tabs={leftTabs}
              selected={leftTab}
              onSelect={setLeftTab}
            />
          </Stack>
        }
        right={
          <TabSet
            id="meeting-history"
            label="meeting-history-tabs"
            tabs={rightTabs}
            selected={rightTab}
            onSelect={selectRightTab}
          />
        }
      />
    </MediaProvider>
  );
}
