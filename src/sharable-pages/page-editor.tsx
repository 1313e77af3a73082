import { Alert, Box, Tab, Tabs, Typography } from '@mui/material';
import { useState } from 'react';
import { appRoutes } from '../core/app-routes.ts';
import { Page } from '../core/page.tsx';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { datasourceKey, type SharablePageRecord } from '../sharing/sharable-pages.ts';
import { joinVersions } from '../ui/typed-text/join-changes.ts';
import { useKeptText } from '../ui/typed-text/kept-text.ts';
import { useUnsavedText } from '../ui/typed-text/use-unsaved-text.ts';
import { ElementsTab } from './elements-tab.tsx';
import { EDITOR_COLUMNS, LayoutTab } from './layout-tab.tsx';
import { MeetingsTab } from './meetings-tab.tsx';
import { namedItems, type PageDraft, toPage } from './page-draft.ts';
import { type MissingItem, matchItems, readMeetings } from './page-items.ts';
import { SharablePageNavbar } from './sharable-page-navbar.tsx';
import { SharablePreview } from './sharable-preview.tsx';
import { useReturnToMeeting } from './way-back.ts';

const TABS = ['Elements', 'Layout', 'Meetings'] as const;

/** Style that keeps the tabs in view while a long page scrolls. */
const STAYING = {
  position: 'sticky',
  top: 96,
  alignSelf: 'start',
  maxHeight: 'calc(100dvh - 112px)',
  // The outline of a chosen layout reaches beyond it.
  px: 0.5,
  pb: 0.5,
  overflowY: 'auto',
};

interface Props {
  reference: MeetingDetails;
  /** The stored page; absent for a new one. */
  page?: SharablePageRecord;
  initial: PageDraft;
  /** Items of the stored page whose source no longer exists. */
  missing?: MissingItem[];
}

export function PageEditor({ reference, page, initial, missing = [] }: Props) {
  const { teamId, $id: meetingId } = reference.meeting;
  const [opened] = useState(initial);
  const [draft, setDraft] = useState(opened);
  const [tab, setTab] = useState<(typeof TABS)[number]>('Elements');
  const [gone, setGone] = useState(missing);
  const change = (part: Partial<PageDraft>) => setDraft((before) => ({ ...before, ...part }));
  /** Removes items whose source was deleted or made private during editing. */
  const dropGone = async () => {
    const meetings = await readMeetings(teamId, toPage(draft).meetingIds);
    setGone(matchItems({ datasources: namedItems(draft) }, meetings).missing);
    setDraft((before) => ({ ...before, items: matchItems({ datasources: before.items }, meetings).items }));
  };
  const isChanged = JSON.stringify(toPage(draft)) !== JSON.stringify(toPage(opened));
  const { isLeaving, leave } = useReturnToMeeting(appRoutes.meetingHistory(teamId, meetingId));
  useUnsavedText(isChanged && !isLeaving);
  useKeptText(`submittal ${page?.$id ?? meetingId}`, {
    isUnsaved: isChanged,
    read: () => ({ draft, opened }),
    restore: (kept) => setDraft(joinVersions(kept.opened, kept.draft, opened, datasourceKey)),
  });
  const title = page ? 'Update Submittal' : 'Create Submittal';
  return (
    <Page title={title}>
      <SharablePageNavbar
        {...{ reference, page, draft, setDraft, dropGone, isChanged, isLeaving }}
        onLeave={leave}
      />
      <Box
        sx={{
          display: 'grid',
          gap: 3,
          p: { xs: 2, md: 3 },
          [EDITOR_COLUMNS]: { gridTemplateColumns: '1fr 2fr' },
        }}
      >
        <Box sx={{ minWidth: 0, [EDITOR_COLUMNS]: STAYING }}>
          <Typography variant="h2" component="h1">
            {title}
          </Typography>
          <Tabs value={tab} onChange={(_, next) => setTab(next)} variant="fullWidth" sx={{ my: 2 }}>
            {TABS.map((name) => (
              <Tab key={name} value={name} label={name} id={`editor-${name}`} aria-controls="editor-panel" />
            ))}
          </Tabs>
          <Box role="tabpanel" id="editor-panel" aria-labelledby={`editor-${tab}`}>
            {tab === 'Elements' && (
              <ElementsTab
                {...{ reference, draft, change }}
                hidden={opened.items.filter(({ isHidden }) => isHidden)}
              />
            )}
            {tab === 'Layout' && (
              <LayoutTab selected={draft.layoutId} onSelect={(layoutId) => change({ layoutId })} />
            )}
            {tab === 'Meetings' && <MeetingsTab {...{ reference, draft, setDraft }} />}
          </Box>
        </Box>
        <Box sx={{ minWidth: 0 }}>
          {gone.length > 0 && <MissingItems items={gone} isStored={page !== undefined} />}
          <SharablePreview teamId={teamId} draft={draft} change={change} />
        </Box>
      </Box>
    </Page>
  );
}

/** Name of a missing item. A deleted snippet without a given title has only its id. */
const nameOf = ({ type, nickname, title, sourceId }: MissingItem) =>
  nickname || title || (type === 'document' ? sourceId || 'a document' : 'a snippet');

function MissingItems({ items, isStored }: { items: MissingItem[]; isStored: boolean }) {
  return (
    <Alert severity="warning" sx={{ maxWidth: '8.5in', mx: 'auto', mb: 2 }}>
      No longer available, and left out once you {isStored ? 'update' : 'publish'}:{' '}
      {items.map(nameOf).join(', ')}.
    </Alert>
  );
}
