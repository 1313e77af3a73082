/*
 * Holds the editor's actions for the whole page: close, reset, and publish or update. The draft
 * belongs to the parent and changes here only through the setter, while this bar keeps just the
 * question that is open. Publishing checks the draft, saves it and then leaves with the id that
 * the save returns; closing and resetting may ask first.
 */
import { Button, Stack, Tooltip } from '@mui/material';
import { useState } from 'react';
import { useAccountContext } from '../core/account.tsx';
import { Logo } from '../core/logo.tsx';
import { ReadOnlyTooltip, usePermissions } from '../core/permissions.tsx';
import type { MeetingDetails } from '../meetings/meeting-details.ts';
import { getSharablePageScope } from '../sharing/page-tables.ts';
import { isItemGone, type SharablePageRecord, useSaveSharablePage } from '../sharing/sharable-pages.ts';
import { NAVIGATION_ANCHOR, useAlertContext } from '../ui/alerts.tsx';
import { AppIcon } from '../ui/app-icon.tsx';
import { safeRun } from '../ui/attempts.ts';
import { ConfirmDialog } from '../ui/confirm-dialog.tsx';
import { DialogFrame } from '../ui/dialog-frame.tsx';
import { LoadingButton } from '../ui/loading-button.tsx';
import { SCROLLS_AWAY_WHEN_LOW } from '../ui/low-window.ts';
import { EMPTY_DRAFT, type PageDraft, toPage } from './page-draft.ts';

interface Props {
  reference: MeetingDetails;
  /**
   * Absent while a new submittal is composed; this also decides between "Publish" and "Update".
   */
  page?: SharablePageRecord;
  draft: PageDraft;
  setDraft: (draft: PageDraft) => void;
  /** Removes items whose source no longer exists. */
  dropGone: () => Promise<void>;
  /**
   * Whether closing has to ask first, as the changes would be lost.
   */
  isChanged: boolean;
  isLeaving: boolean;
  /**
   * Gets the id of the submittal that was saved or closed.
   */
  onLeave: (submittalId: string) => void;
}

/** The editor's bar with the actions for the whole page. */
export function SharablePageNavbar(props: Props) {
  const { reference, page, draft, setDraft, dropGone, isChanged, isLeaving, onLeave } = props;
  const { teamId, $id: meetingId } = reference.meeting;
  const { account } = useAccountContext();
  const { hasScope } = usePermissions();
  const { showAlert } = useAlertContext();
  const save = useSaveSharablePage(page?.$id);
  const [question, setQuestion] = useState<'reset' | 'close'>();
  // Covers the time after a successful save too, while the editor is being left, so that a second
  // press can't publish again.
  const isBusy = save.isPending || isLeaving;
  const endQuestion = () => setQuestion(undefined);
  const close = () => onLeave(page?.$id ?? '');

  // A new page has no owner yet, so the member who composes it counts as the owner.
  const owner = page?.accountId ?? account?.$id;
  const readOnly = !hasScope(getSharablePageScope('edit', owner, account?.$id));
  const publish = () => {
    // Items of other meetings alone aren't enough: a draft with three of them and none of the
    // reference meeting is refused before anything is sent.
    if (!draft.items.some((item) => item.meetingId === meetingId)) {
      showAlert('Please select at least one item from the current meeting.', 'error');
      return;
    }
    void save.mutate(
      { teamId, opened: page, page: toPage(draft) },
      {
        onSuccess: onLeave,
        // When the save fails because an item's source is gone, that item is taken out of the
        // draft. The editor stays open, as only a success leaves it, so the member can publish
        // what remains.
        onSettled: (_, error) => {
          if (isItemGone(error)) void safeRun(dropGone());
        },
      },
    );
  };

  return (
    <Stack
      component="header"
      direction="row"
      sx={{
        anchorName: NAVIGATION_ANCHOR,
        position: 'sticky',
        top: 0,
        zIndex: 10,
        alignItems: 'center',
        gap: 1,
        px: { xs: 2, md: 3 },
        py: 1.5,
        bgcolor: 'background.paper',
        borderBottom: 1,
        borderColor: 'divider',
        '& > a': { mr: 'auto' },
        ...SCROLLS_AWAY_WHEN_LOW,
      }}
    >
      <Logo compactOnPhones />
      <Button
        size="small"
        color="grey"
        startIcon={<AppIcon icon="mdi:close" />}
        onClick={() => (isChanged ? setQuestion('close') : close())}
      >
        Close
      </Button>
      <Tooltip title="Reset all selections on this page">
        <Button size="small" variant="outlined" color="grey" onClick={() => setQuestion('reset')}>
          Reset
        </Button>
      </Tooltip>
      <ReadOnlyTooltip readOnly={readOnly}>
        <LoadingButton
          size="small"
          variant="contained"
          disabled={readOnly || isBusy}
          loading={isBusy}
          onClick={publish}
        >
          {page ? 'Update' : 'Publish'}
        </LoadingButton>
      </ReadOnlyTooltip>
      {question === 'reset' && (
        <DialogFrame
          title="Reset Changes"
          onClose={endQuestion}
          width={545}
          dividers
          submitLabel="Reset Changes"
          onSubmit={() => {
            // Goes back to the empty draft, also for a stored page, but keeps the nicknames. An
            // item that is selected again thus gets back the title it had. Nothing is saved until
            // the member publishes.
            setDraft({ ...EMPTY_DRAFT, nicknames: draft.nicknames });
            endQuestion();
          }}
        >
          Are you sure you want to reset all the changes made in the submittal?
        </DialogFrame>
      )}
      {question === 'close' && (
        <ConfirmDialog title="Are You Sure?" onClose={endQuestion} onConfirm={close}>
          What you changed in this submittal would be lost.
        </ConfirmDialog>
      )}
    </Stack>
  );
}
