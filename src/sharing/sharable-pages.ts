import { queryOptions, skipToken, useQuery } from '@tanstack/react-query';
import { useEffect } from 'react';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import type { ReadConfig } from '../core/api/read-config.ts';
import { useChange } from '../core/change.ts';
import { queryClient } from '../core/query-client.ts';
import type { MeetingIds } from '../meetings/meeting.ts';
import { useAlertContext } from '../ui/alerts.tsx';
import { Logger } from '../ui/logger.ts';
import type { ChangedMeanwhile } from '../ui/typed-text/changed-meanwhile.ts';
import { joinChanges } from '../ui/typed-text/join-changes.ts';
import type { LayoutId } from './page-tables.ts';

/** An item of a page, before the service has given it an id. */
export interface NewDatasource {
  meetingId: string;
  type: 'snippet' | 'document';
  /** A snippet's id or a document's name. */
  sourceId: string;
  /** The item's title on the page; by default that of its source. */
  nickname?: string;
}

export interface HiddenMark {
  /** Whether the item is of a meeting that was deleted, or that the member may not see. That one has its own id as `sourceId`. */
  isHidden?: boolean;
  /** Title of an item that is hidden because its meeting was deleted, and the name of that. */
  title?: string;
  deletedMeeting?: string;
}

/** A page that shows snippets and documents to people outside the team; screens call it a submittal. */
export interface SharablePageRecord {
  $id: string;
  /** The page's id in its public address. */
  referenceId: string;
  /** The member who owns the page. */
  accountId: string;
  title: string;
  description: string;
  layoutId: LayoutId;
  meetingIds: string[];
  /** The page's items, in the order in which they are shown. */
  datasources: (NewDatasource & HiddenMark & { $id: string })[];
}

/** A page before the service has given it and its items their ids. */
export type NewSharablePage = Pick<
  SharablePageRecord,
  'title' | 'description' | 'layoutId' | 'meetingIds'
> & {
  datasources: NewDatasource[];
};

interface PageListRequest {
  teamId: string;
  title?: string;
  sortOrder?: 'dateDESC' | 'dateASC';
  /** The id of the owner's account. */
  createdBy?: string;
  /** Only pages with an item of this meeting. */
  meetingId?: string;
}

const { teams } = endpoints.v1;

async function getSharablePages({ teamId, title, sortOrder, createdBy, meetingId }: PageListRequest) {
  const params = {
    title: title || undefined,
    sortOrder,
    createdBy: createdBy || undefined,
    meetingId: meetingId || undefined,
  };
  return (await instance.get(teams.getSharablePage(teamId), { params })).data;
}

const pagesKey = (teamId?: string) => ['sharable-page', teamId];

const sharablePagesQuery = ({
  teamId,
  sortOrder = 'dateDESC',
  createdBy,
  meetingId,
}: Omit<PageListRequest, 'title'>) =>
  queryOptions({
    queryKey: [...pagesKey(teamId), sortOrder, createdBy, meetingId],
    queryFn: teamId ? () => getSharablePages({ teamId, sortOrder, createdBy, meetingId }) : skipToken,
    select: ({ data }) => data,
    refetchOnWindowFocus: true,
  });

/** A team's pages, or those of one meeting. */
export function useGetSharablePage({
  config,
  ...request
}: Parameters<typeof sharablePagesQuery>[0] & { config?: ReadConfig }) {
  const { showAlert } = useAlertContext();
  const list = useQuery({ ...sharablePagesQuery(request), ...config });
  const { isLoadingError, error } = list;
  useEffect(() => {
    // A list that is there stays, and what has failed besides is told by itself.
    if (!isLoadingError) return;
    Logger.error('Error fetching submittal', error);
    showAlert('Error fetching submittal', 'error');
  }, [isLoadingError, error, showAlert]);
  return list;
}

function readPagesAgain(teamId: string): void {
  void queryClient.invalidateQueries({ queryKey: pagesKey(teamId) });
}

interface PageIds {
  teamId: string;
  sharablePageId: string;
}

interface PageSave {
  teamId: string;
  /** The stored page as it was when its editing began; absent for a new one. */
  opened?: SharablePageRecord;
  page: NewSharablePage;
}

const contentOf = ({ title, description, layoutId, datasources }: NewSharablePage) => ({
  title,
  description,
  layoutId,
  datasources: datasources.map(({ meetingId, type, sourceId, nickname }) => ({
    meetingId,
    type,
    sourceId,
    nickname,
  })),
});

/** Key of an item's source; the item's title on the page is no part of it. */
export const datasourceKey = ({ meetingId, type, sourceId }: NewDatasource) =>
  `${meetingId}::${type}::${sourceId}`;

/**
 * Stores a new page, or the member's changes to a stored one; a colleague's changes to it stay. Gives the page's id.
 */
async function saveSharablePage(
  { teamId, opened, page }: PageSave,
  refusal?: ChangedMeanwhile,
): Promise<string> {
  if (!opened) {
    const path = teams.createSharablePage(teamId);
    // Without an id the page is stored all the same.
    return (await instance.post(path, page)).data?.data?.$id ?? '';
  }
  return changeStored(async (unlessOvertaken) => {
    const { data } = await getSharablePages({ teamId });
    const now = data.sharablePages.find(({ $id }) => $id === opened.$id);
    if (!now) throw new Error('submittal_not_found');
    const content = joinChanges(contentOf(opened), contentOf(page), contentOf(now), refusal, datasourceKey);
    const meetingIds = [...new Set(content.datasources.map(({ meetingId }) => meetingId))];
    const path = teams.updateSharablePage(teamId, opened.$id);
    await instance.put(path, { ...content, meetingIds }, unlessOvertaken);
    return opened.$id;
  });
}

/** Whether something on a page was deleted or made private before the page was stored. */
export const isItemGone = (error: Error | null) => error?.message === 'submittal_item_not_found';

/** Saves a page; a new one has no id yet. */
export const useSaveSharablePage = (sharablePageId?: string) =>
  useChange(saveSharablePage, {
    success: sharablePageId ? 'Submittal has been updated succesfully' : 'Submittal created succesfully',
    failure: sharablePageId ? undefined : 'Error creating a submittal',
    refresh: ({ teamId }) => [pagesKey(teamId)],
  });

async function deleteSharablePage({ teamId, sharablePageId }: PageIds): Promise<void> {
  await instance.delete(teams.deleteSharablePage(teamId, sharablePageId));
}

export const useDeleteSharablePage = () =>
  useChange(deleteSharablePage, {
    success: 'Submittal has been deleted successfully',
    failure: 'Error deleting submittal',
    refresh: ({ teamId }) => [pagesKey(teamId)],
  });

/** The parts of a link to a page. */
export interface PageLink {
  referenceId: string;
  token: string;
}

export async function getSharablePageToken({
  teamId,
  referenceId,
  expiresIn,
}: {
  teamId: string;
  referenceId: string;
  expiresIn: string;
}): Promise<PageLink> {
  const path = teams.getSharablePageToken(teamId, referenceId);
  try {
    return { referenceId, token: (await instance.post(path, { expiresIn })).data.token };
  } catch (error) {
    // A colleague may have deleted the page.
    readPagesAgain(teamId);
    throw error;
  }
}

/** Makes a page that holds one snippet. */
export async function createSnippetSubmittal({
  teamId,
  meetingId,
  recordingSnippetId,
  expiresIn,
}: MeetingIds & { recordingSnippetId: string; expiresIn: string }): Promise<PageLink> {
  const path = teams.createSnippetSubmittal(teamId, meetingId, recordingSnippetId);
  const { data } = await instance.post(path, {
    expiresIn,
  });
  readPagesAgain(teamId);
  return { referenceId: data.sharablePage.referenceId, token: data.token };
}
