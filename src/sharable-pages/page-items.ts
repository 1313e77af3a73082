import { useQueries } from '@tanstack/react-query';
import { isFinal } from '../core/api/errors.ts';
import {
  type FollowUpDocument,
  type MeetingDetails,
  meetingDetailsQuery,
} from '../meetings/meeting-details.ts';
import type { RecordingSnippet } from '../meetings/meetings.ts';
import type { NewDatasource, SharablePageRecord } from '../sharing/sharable-pages.ts';

/** A snippet or document that stands on a page or can be put there. */
export interface PageItem extends NewDatasource {
  /** The name of its source. */
  title: string;
  snippet?: RecordingSnippet;
  document?: FollowUpDocument;
}

/** The same for an item and its source, whatever its title on the page is. */
export const keyOf = ({ meetingId, type, sourceId }: NewDatasource) => `${meetingId}::${type}::${sourceId}`;

export const snippetItems = ({ meeting }: Pick<MeetingDetails, 'meeting'>): PageItem[] =>
  meeting.recordingSnippets
    .filter(({ status }) => status === 'completed')
    .map((snippet) => ({
      meetingId: meeting.$id,
      type: 'snippet',
      sourceId: snippet.$id,
      title: snippet.title,
      snippet,
    }));

export const documentItems = ({ meeting, documents }: MeetingDetails): PageItem[] =>
  documents.map((document) => ({
    meetingId: meeting.$id,
    type: 'document',
    sourceId: document.name,
    title: document.name,
    document,
  }));

/** Nothing of a private or deleted meeting stands on a page. */
const itemsOf = (details: MeetingDetails): PageItem[] =>
  details.meeting.private || details.meeting.deletionId
    ? []
    : [...snippetItems(details), ...documentItems(details)];

/** The page's items in their order, and those whose source is gone or not to be seen. */
export function matchItems(page: SharablePageRecord, meetings: MeetingDetails[]) {
  const sources = new Map(meetings.flatMap(itemsOf).map((item) => [keyOf(item), item]));
  const items: PageItem[] = [];
  const missing: NewDatasource[] = [];
  for (const { $id, ...datasource } of page.datasources) {
    const source = sources.get(keyOf(datasource));
    if (source) items.push({ ...source, ...datasource });
    else missing.push(datasource);
  }
  return { items, missing };
}

/** Reads the meetings of a page. What the member may not see counts as gone; another failure is told. */
export function useMeetingsOfPage(teamId: string, meetingIds: string[] = []) {
  const reads = useQueries({ queries: meetingIds.map((id) => meetingDetailsQuery(teamId, id)) });
  return {
    meetings: reads.flatMap(({ data }) => data ?? []),
    isLoading: reads.some(({ isLoading }) => isLoading),
    error: reads.find(({ data, error }) => !data && error && !isFinal(error))?.error,
    retry: () => {
      for (const read of reads) if (read.error) void read.refetch();
    },
  };
}
