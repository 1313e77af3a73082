/*
 * Decides what stands at the editor's address: the editor, a spinner or a notice. Both ways need
 * the reference meeting from the query string. A new page loads that meeting and checks rights
 * before it starts with an empty draft; a stored page is read first, then its meetings, and its
 * items are matched against them to make the draft.
 */
import { useState } from 'react';
import { useParams, useSearchParams } from 'react-router';
import { useAccountContext } from '../core/account.tsx';
import { isFinal } from '../core/api/errors.ts';
import { PageSpinner } from '../core/guards.tsx';
import { usePermissions } from '../core/permissions.tsx';
import { useMeetingDetails } from '../meetings/meeting-details.ts';
import { getSharablePageScope } from '../sharing/page-tables.ts';
import type { SharablePageRecord } from '../sharing/sharable-pages.ts';
import { useGetSharablePage } from '../sharing/sharable-pages.ts';
import { draftOf, EMPTY_DRAFT } from './page-draft.ts';
import { PageEditor } from './page-editor.tsx';
import { matchItems, useMeetingsOfPage } from './page-items.ts';
import { PageNotAllowed, PageNotFound, PageNotRead } from './page-notices.tsx';

interface Ids {
  teamId: string;
  /** The meeting from which the editor was opened and to which it returns. */
  meetingId: string;
}

/** The page on which a submittal is created or, if the address names one, edited. */
export function SharablePage() {
  const { teamId = '', sharablePageId } = useParams();
  const [query] = useSearchParams();
  const meetingId = query.get('referenceMeetingId');
  if (!meetingId) return <PageNotFound />;
  const ids = { teamId, meetingId };
  // The keys make React start afresh when the address changes to another page or meeting, so that
  // no state of the former one is kept.
  return sharablePageId ? (
    <StoredPage key={sharablePageId} {...ids} sharablePageId={sharablePageId} />
  ) : (
    <NewPage key={meetingId} {...ids} />
  );
}

function NewPage({ teamId, meetingId }: Ids) {
  const { data: reference, error, refetch } = useMeetingDetails(teamId, meetingId);
  const { account } = useAccountContext();
  const { hasScope, isLoading } = usePermissions();
  // Rights can't be judged until they are loaded; without this wait a member could briefly see the
  // refusal.
  if (isLoading) return <PageSpinner />;
  if (reference && !hasScope(getSharablePageScope('edit', reference.meeting.accountId, account?.$id))) {
    return <PageNotAllowed meeting={reference.meeting} mayMakeOwn={hasScope('shareable-pages.edit')} />;
  }
  // Comes before the error, so a failed later fetch doesn't close an editor in which someone is
  // working.
  if (reference) return <PageEditor reference={reference} initial={EMPTY_DRAFT} />;
  if (isFinal(error)) return <PageNotFound />;
  return error ? <PageNotRead onRetry={refetch} /> : <PageSpinner />;
}

/** Editor of a stored page. Reads the page again first, since a colleague may have changed it. */
function StoredPage({ teamId, meetingId, sharablePageId }: Ids & { sharablePageId: string }) {
  const list = useGetSharablePage({ teamId, meetingId, config: { refetchOnMount: 'always' } });
  // A cached list is ignored until a fetch of this visit has finished, as it could hold an
  // outdated page.
  const found =
    list.isFetchedAfterMount && list.data?.sharablePages.find(({ $id }) => $id === sharablePageId);
  const [page, setPage] = useState<SharablePageRecord>();
  // Keeps the first fresh copy, so later fetches don't change the page under the editor. Setting
  // state while rendering is allowed here because the condition holds only once.
  if (found && !page) setPage(found);
  if (page) return <StoredItems {...{ teamId, meetingId, page }} />;
  if (list.isFetching) return <PageSpinner />;
  return list.isError && !isFinal(list.error) ? <PageNotRead onRetry={list.refetch} /> : <PageNotFound />;
}

function StoredItems({ teamId, meetingId, page }: Ids & { page: SharablePageRecord }) {
  const { meetings, isLoading, error, retry } = useMeetingsOfPage(teamId, page.meetingIds);
  // The meeting in the address has to be among those of the page; otherwise there is nothing to
  // return to.
  const reference = meetings.find(({ meeting }) => meeting.$id === meetingId);
  if (isLoading) return <PageSpinner />;
  if (error) return <PageNotRead onRetry={retry} />;
  if (!reference) return <PageNotFound />;
  const { items, missing } = matchItems(page, meetings);
  return (
    <PageEditor
      reference={reference}
      page={page}
      initial={draftOf(page, items, meetingId)}
      missing={missing}
    />
  );
}
