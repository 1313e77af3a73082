import { useQueries } from '@tanstack/react-query';
import { isFinal } from '../core/api/errors.ts';
import { queryClient } from '../core/query-client.ts';
import type { RecordingSnippet } from '../meetings/meeting.ts';
import {
  type FollowUpDocument,
  type MeetingDetails,
  meetingDetailsQuery,
} from '../meetings/meeting-details.ts';
import { whyNotShared, whySnippetsNotShared } from '../meetings/why-not-shared.ts';
import { datasourceKey, type HiddenMark, type NewDatasource } from '../sharing/sharable-pages.ts';

/** A snippet or document that is on a page or can be put there. */
export interface PageItem extends NewDatasource, Omit<HiddenMark, 'title'> {
  /** Name of the snippet or document. */
  title: string;
  snippet?: RecordingSnippet;
  document?: FollowUpDocument;
}

/** Why an item isn't shown. */
export const hiddenNote = ({ deletedMeeting }: PageItem): string =>
  deletedMeeting
    ? `From “${deletedMeeting}”, which was deleted. Readers see this again once it is restored.`
    : "From a meeting that you can't see.";

export const snippetItems = ({ meeting }: Pick<MeetingDetails, 'meeting'>): PageItem[] =>
  meeting.recordingSnippets
    .filter(({ status }) => status === 'completed' && !whySnippetsNotShared(meeting))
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

/** A meeting's items. Deleted meetings, and those that stay in the team, have none. */
const itemsOf = (details: MeetingDetails): PageItem[] =>
  whyNotShared(details.meeting) || details.meeting.deletionId
    ? []
    : [...snippetItems(details), ...documentItems(details)];

/** An item whose source no longer exists; its name may still be known. */
export type MissingItem = NewDatasource & { title?: string };

/** Splits a page's items into those that can stay on it, in their order, and those whose source is missing. */
export function matchItems(
  { datasources }: { datasources: readonly (MissingItem & HiddenMark & { $id?: string })[] },
  meetings: MeetingDetails[],
) {
  const sources = new Map(meetings.flatMap(itemsOf).map((item) => [datasourceKey(item), item]));
  const items: PageItem[] = [];
  const missing: MissingItem[] = [];
  for (const { $id, ...datasource } of datasources) {
    const source = datasource.isHidden
      ? { title: datasource.title ?? (datasource.type === 'document' ? 'Document' : 'Snippet') }
      : sources.get(datasourceKey(datasource));
    if (source) items.push({ ...source, ...datasource });
    else missing.push(datasource);
  }
  return { items, missing };
}

/** Reads meetings again, leaving out those that the member may no longer see. */
export async function readMeetings(teamId: string, meetingIds: string[]): Promise<MeetingDetails[]> {
  const reads = meetingIds.map(async (id) => {
    try {
      return [(await queryClient.fetchQuery({ ...meetingDetailsQuery(teamId, id), staleTime: 0 })).data];
    } catch (error) {
      if (isFinal(error)) return [];
      throw error;
    }
  });
  return (await Promise.all(reads)).flat();
}

/** A page's meetings. Those that the member may not see count as missing; other failures are returned. */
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
