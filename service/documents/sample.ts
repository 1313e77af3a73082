/*
 * Writes the documents of a team's completed meetings, one meeting after another, and dates them
 * by the meeting's end.
 */
import { meetings } from '../meetings/meetings.ts';
import type { Store } from '../server/store.ts';
import { changeDocuments, writeDocuments } from './documents.ts';

/** Writes the documents of the sample team's finished meetings. */
export async function writeSampleDocuments(store: Store, teamId: string): Promise<void> {
  for (const meeting of store.find(meetings, { teamId, status: 'completed' })) {
    await writeDocuments({ store, settings: {} }, meeting);
    // Must follow the writing, whose documents it dates.
    changeDocuments(store, meeting.$id, (documents) =>
      documents.map((document) => ({ ...document, updatedAt: meeting.endTime })),
    );
  }
}
