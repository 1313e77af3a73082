import type { Meeting } from '../../src/meetings/meeting.ts';

import { whyNotShared, whySnippetsNotShared } from '../../src/meetings/why-not-shared.ts';
import type { NewDatasource } from '../../src/sharing/sharable-pages.ts';
import { meetingContents, meetings, type StoredDocument } from '../meetings/meetings.ts';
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

/** Snippet or document behind a page's item; undefined once it may not be shown any more. */
export function findSource(store: Store, { meetingId, type, sourceId }: NewDatasource) {
  const meeting = store.get(meetings, meetingId);
  if (!isShareable(meeting)) return undefined;
  if (type === 'snippet') {
    if (whySnippetsNotShared(meeting)) return undefined;
    const snippet = meeting.recordingSnippets.find(({ $id }) => $id === sourceId);
    return snippet?.status === 'completed' ? { title: snippet.title, snippet } : undefined;
  }
  const document = documentsOf(store, meetingId).find(({ name }) => name === sourceId);
  return document && { title: document.name, document };
}
