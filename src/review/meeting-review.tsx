import { Alert, Stack } from '@mui/material';
import { useState } from 'react';
import { NoterraIntelligenceTab } from '../chat/noterra-intelligence-tab.tsx';
import { LogoMark } from '../core/logo.tsx';
import { DocumentsTab } from '../documents/documents-tab.tsx';
import { FieldsTab } from '../fields/fields-tab.tsx';
import { useAddressRenewal } from '../media/address-renewal.ts';
import { MediaProvider } from '../media/media-context.tsx';
import { TranscriptTab } from '../media/transcript-tab.tsx';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { useMeetingPostHog } from '../meetings/meeting-tracking.ts';
import type { NoteDrafts } from '../notes/note-drafts.ts';
import type { useSaveNotes } from '../notes/use-save-notes.ts';
import { SharablePageTab, useMeetingSubmittals } from '../sharable-pages/sharable-page-tab.tsx';
import { useShownSubmittal } from '../sharable-pages/way-back.ts';
import { CropMediaDialog } from '../snippets/crop-media-dialog.tsx';
import { whyNoSnippets } from '../snippets/refusals.ts';
import { SnippetTab } from '../snippets/snippet-tab.tsx';
import { type PageTab, TabSet } from '../ui/tab-set.tsx';
import { useResponsive } from '../ui/use-responsive.ts';
import { AttachmentsTab } from './attachments-tab.tsx';
import { MediaContent, useRecordingOf } from './media-content.tsx';
import { MeetingHeader } from './meeting-header.tsx';
import { NotesTab } from './notes-tab.tsx';
import { Columns } from './review-columns.tsx';
import { SummaryTab } from './summary-tab.tsx';
import { useMovable } from './use-movable.tsx';

/** Names of the tabs in product analytics, by their index. */
const TAB_TRACKING_MAP: Record<number, string> = {
  0: 'intelligence',
  1: 'database_notes',
  2: 'transcript',
  3: 'follow_up_material',
  5: 'attachments',
};

/** Index of the tab to which members return from a submittal. */
const SUBMITTALS = 3;

interface Props {
  details: MeetingDetails;
  drafts: NoteDrafts;
  saving: ReturnType<typeof useSaveNotes>;
  readOnly: boolean;
}

/** Indexes that the right column's tabs have in a narrow window, where all tabs stand in one row. */
const NARROW_INDEXES = [4, 5, 1, 6, 7, 8];

/**
 * A finished meeting's page: the recording with its tabs and, beside it, the texts that came of the meeting.
 */
export function MeetingReview({ details, drafts, saving, readOnly }: Props) {
  const { meeting, meetingNotes, speechData } = details;
  const { externalContactId } = meeting;
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const isWide = useResponsive('up', 'lg');
  const [leftTab, setLeftTab] = useState(useShownSubmittal() === undefined ? 0 : SUBMITTALS);
  const [rightTab, setRightTab] = useState(0);
  // The latest choice stays in sight when the window becomes narrower, and on paper.
  const [narrowTab, setNarrowTab] = useState(leftTab);
  const [isCropping, setIsCropping] = useState(false);
  const recording = useRecordingOf(meeting);
  const { data: media } = recording;
  const renewAddress = useAddressRenewal(recording);
  const crop = () => setIsCropping(true);
  const hasSubmittals = Boolean(useMeetingSubmittals(meeting).data?.total);
  const { trackTabViewed } = useMeetingPostHog(ids);
  const selectLeftTab = (index: number) => {
    setNarrowTab(index);
    const rightIndex = NARROW_INDEXES.indexOf(index);
    setLeftTab(rightIndex === -1 ? index : 0);
    if (rightIndex !== -1) setRightTab(rightIndex);
  };
  const selectRightTab = (index: number) => {
    setRightTab(index);
    setNarrowTab(NARROW_INDEXES[index] ?? 0);
    const name = TAB_TRACKING_MAP[index];
    if (name) trackTabViewed(name);
  };

  // Movable, so that a window that becomes narrower keeps everything typed into the tabs.
  const { places, contents } = useMovable({
    intelligence: <NoterraIntelligenceTab meeting={meeting} />,
    notes: meetingNotes && <NotesTab {...{ details, drafts, saving, readOnly }} />,
    transcript: <TranscriptTab meeting={meeting} speechData={speechData ?? []} hearing={details.hearing} />,
    fields: externalContactId && <FieldsTab {...{ ...ids, externalContactId, readOnly }} />,
    documents: (
      <DocumentsTab
        meeting={meeting}
        documents={details.documents}
        areTextsDue={details.areTextsDue}
        areTextsRefused={details.areTextsRefused}
        advice={details.adviceOnTexts}
        readOnly={readOnly}
      />
    ),
    attachments: <AttachmentsTab meeting={meeting} readOnly={readOnly} />,
  });
  const summary = <SummaryTab details={details} readOnly={readOnly} saveDrafts={saving.saveDrafts} />;
  const intelligence = { label: <IntelligenceLabel />, content: places.intelligence };
  const notes = { label: 'Database Notes', content: places.notes };
  const transcript = { label: 'Transcript', content: places.transcript };
  const fields = { label: 'Database Fields', content: places.fields };
  const documents = { label: 'Follow-up Material', content: places.documents };
  const attachments = { label: 'Attachments', content: places.attachments };

  const rightTabs: PageTab[] = [
    { index: 0, ...intelligence },
    { index: 1, ...notes },
    { index: 2, ...transcript },
    { index: 4, ...fields },
    { index: 3, ...documents },
    { index: 5, ...attachments },
  ].filter(({ content }) => content);
  const narrowTabs: PageTab[] = [
    { index: 4, ...intelligence },
    { index: 5, ...notes },
    { index: 7, ...fields },
    { index: 6, ...documents },
    { index: 8, ...attachments },
  ];
  const snippets = !(meeting.private && meeting.recordingSnippets.length === 0) && (
    <SnippetTab meeting={meeting} readOnly={readOnly} onCrop={media?.url ? crop : undefined} />
  );
  const submittals = (!meeting.private || hasSubmittals) && (
    <SharablePageTab meeting={meeting} readOnly={readOnly} />
  );
  const leftTabs: PageTab[] = [
    { index: 0, label: 'Summary', content: summary },
    ...(isWide ? [] : [{ index: 1, ...transcript }]),
    { index: 2, label: 'Snippets', content: snippets },
    { index: SUBMITTALS, label: 'Submittals', content: submittals },
    ...(isWide ? [] : narrowTabs),
  ].filter(({ content }) => content);

  return (
    <MediaProvider>
      <MeetingHeader meeting={meeting} />
      {meeting.hasSampleTalk && (
        <Alert severity="info" sx={{ mb: 2 }}>
          The talk in this meeting is a sample, since nobody plays the people in it. What is made of it stays
          in Noterra.
        </Alert>
      )}
      <Columns
        left={
          <Stack spacing={2}>
            <MediaContent
              meeting={meeting}
              onCrop={crop}
              cropRefusal={whyNoSnippets(meeting.private, readOnly)}
            />
            <TabSet
              id="meeting-history-media"
              label="meeting-history-media-tabs"
              tabs={leftTabs}
              selected={isWide ? leftTab : narrowTab}
              onSelect={selectLeftTab}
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
      {contents}
      {isCropping && media && (
        <CropMediaDialog
          meeting={ids}
          media={media}
          onUnreadable={renewAddress}
          onClose={() => setIsCropping(false)}
        />
      )}
    </MediaProvider>
  );
}

const IntelligenceLabel = () => (
  <Stack direction="row" spacing={1} sx={{ alignItems: 'center' }}>
    <LogoMark />
    <span>Intelligence</span>
  </Stack>
);
