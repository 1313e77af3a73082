import type { Meeting } from '../../src/meetings/meeting.ts';
import { whyNotShared, whySnippetsNotShared } from '../../src/meetings/why-not-shared.ts';
import type { NewDatasource } from '../../src/sharing/sharable-pages.ts';
import { meetingContents, meetings, type StoredDocument } from '../meetings/meetings.ts';
import { inPortions } from '../server/let-others-work.ts';
import type { Store } from '../server/store.ts';

/** Whether people outside the team may be shown anything of a meeting. */
const isShareable = (meeting: Meeting | undefined): meeting is Meeting =>
  meeting !== undefined && !whyNotShared(meeting) && !meeting.deletionId;

/** Documents of a meeting, without the transcript beside them, which takes long to read. */
function documentsOf(store: Store, meetingId: string): StoredDocument[] {
  const [found] = store.query<{ documents: string | null }>(
    "SELECT json_extract(ifnull(long, data), '$.documents') AS documents FROM records WHERE kind = ? AND id = ?",
    ...[meetingContents.name, meetingId],
  );
  return JSON.parse(found?.documents ?? '[]');
}

/** Finds the snippets and documents of a meeting, which is read once. */
function sourcesOf(store: Store, meetingId: string) {
  const meeting = store.get(meetings, meetingId);
  let documents: StoredDocument[] | undefined;
  return ({ type, sourceId }: Pick<NewDatasource, 'type' | 'sourceId'>) => {
    if (!isShareable(meeting)) return undefined;
    if (type === 'snippet') {
      if (whySnippetsNotShared(meeting)) return undefined;
      const snippet = meeting.recordingSnippets.find(({ $id }) => $id === sourceId);
      return snippet?.status === 'completed' ? { title: snippet.title, snippet } : undefined;
    }
    documents ??= documentsOf(store, meetingId);
    const document = documents.find(({ name }) => name === sourceId);
    return document && { title: document.name, document };
  };
}

/** Snippet or document behind a page's item; undefined once it may not be shown any more. */
export const findSource = (store: Store, item: NewDatasource) => sourcesOf(store, item.meetingId)(item);

/** What stands behind each of a page's items. */
export function findSources(store: Store, items: NewDatasource[]) {
  const known = new Map<string, ReturnType<typeof sourcesOf>>();
  return inPortions(items, 1, ([item]) => {
    const { meetingId } = item!;
    const find = known.get(meetingId) ?? sourcesOf(store, meetingId);
    known.set(meetingId, find);
    return find(item!);
  });
}
