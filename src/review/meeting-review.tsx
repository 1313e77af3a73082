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
import { useResponsive } from '../ui/use-responsive.ts';
import { AttachmentsTab } from './attachments-tab.tsx';
import { MediaContent, useRecordingOf } from './media-content.tsx';
import { MeetingHeader } from './meeting-header.tsx';
import { NotesTab } from './notes-tab.tsx';
import { Columns } from './review-columns.tsx';
import {
  BELOW_RECORDING,
  BESIDE_RECORDING,
  isBeside,
  NARROW,
  ReviewTabs,
  type TabBelow,
  type TabBeside,
  type TabContents,
  type TabName,
  TRACKED_NAMES,
} from './review-tabs.tsx';
import { SummaryTab } from './summary-tab.tsx';
import { useMovable } from './use-movable.tsx';

interface Props {
  details: MeetingDetails;
  drafts: NoteDrafts;
  saving: ReturnType<typeof useSaveNotes>;
  readOnly: boolean;
}

/**
 * A finished meeting's page: the recording with its tabs and, beside it, the texts that came of the meeting.
 */
export function MeetingReview({ details, drafts, saving, readOnly }: Props) {
  const { meeting, meetingNotes, speechData } = details;
  const { externalContactId } = meeting;
  const ids = { teamId: meeting.teamId, meetingId: meeting.$id };
  const isWide = useResponsive('up', 'lg');
  const [below, setBelow] = useState<TabBelow>(useShownSubmittal() === undefined ? 'summary' : 'submittals');
  const [beside, setBeside] = useState<TabBeside>('intelligence');
  // The latest choice stays in sight when the window becomes narrower, and on paper.
  const [latest, setLatest] = useState<TabName>(below);
  const [isCropping, setIsCropping] = useState(false);
  const recording = useRecordingOf(meeting);
  const { data: media } = recording;
  const renewAddress = useAddressRenewal(recording);
  const crop = () => setIsCropping(true);
  const hasSubmittals = Boolean(useMeetingSubmittals(meeting).data?.total);
  const { trackTabViewed } = useMeetingPostHog(ids);
  const selectBelow = (name: TabName) => {
    setLatest(name);
    setBelow(isBeside(name) ? 'summary' : name);
    if (isBeside(name)) setBeside(name);
  };
  const selectBeside = (name: TabBeside) => {
    setLatest(name);
    setBeside(name);
    const trackedName = TRACKED_NAMES[name];
    if (trackedName) trackTabViewed(trackedName);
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
        renewal={details.renewal}
        readOnly={readOnly}
      />
    ),
    attachments: <AttachmentsTab meeting={meeting} readOnly={readOnly} />,
  });
  const snippets = !(meeting.private && meeting.recordingSnippets.length === 0) && (
    <SnippetTab meeting={meeting} readOnly={readOnly} onCrop={media?.url ? crop : undefined} />
  );
  const submittals = (!meeting.private || hasSubmittals) && (
    <SharablePageTab meeting={meeting} readOnly={readOnly} />
  );
  const tabs: TabContents = {
    summary: {
      label: 'Summary',
      content: <SummaryTab details={details} readOnly={readOnly} saveDrafts={saving.saveDrafts} />,
    },
    snippets: { label: 'Snippets', content: snippets },
    submittals: { label: 'Submittals', content: submittals },
    intelligence: { label: <IntelligenceLabel />, content: places.intelligence },
    notes: { label: 'Database Notes', content: places.notes },
    transcript: { label: 'Transcript', content: places.transcript },
    fields: { label: 'Database Fields', content: places.fields },
    documents: { label: 'Follow-up Material', content: places.documents },
    attachments: { label: 'Attachments', content: places.attachments },
  };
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
            <ReviewTabs
              id="meeting-history-media"
              label="meeting-history-media-tabs"
              tabs={tabs}
              numbers={isWide ? BELOW_RECORDING : NARROW}
              selected={isWide ? below : latest}
              onSelect={selectBelow}
            />
          </Stack>
        }
        right={
          <ReviewTabs
            id="meeting-history"
            label="meeting-history-tabs"
            tabs={tabs}
            numbers={BESIDE_RECORDING}
            selected={beside}
            onSelect={selectBeside}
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
