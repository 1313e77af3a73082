import type { Meeting } from '../../src/meetings/meeting.ts';
import { contentsOfType } from '../meeting-types/contents-of-type.ts';
import { kind, type Store } from '../server/store.ts';
import { meetingContents, meetings } from './meetings.ts';
import { noteLinksAfterChange } from './note-links.ts';
import { isOwnText, nameOfNote } from './own-texts.ts';

/** Meetings, by their ids, whose type nobody has chosen, so that it may be predicted. */
export const openTypes = kind<object>('open-types', { isOfMeeting: true });

/** Tag of a meeting whose type was predicted and not changed since. */
export const PREDICTED = 'meeting_type_auto';

/** Gives a meeting a type for good, with that type's script and notes. `percent` tells how sure a prediction is. */
export function giveType(
  store: Store,
  meeting: Meeting,
  meetingTypeId: string | null,
  percent?: number,
): void {
  const { $id } = meeting;
  store.transaction(() => {
    store.remove(openTypes, $id);
    store.update(meetings, $id, ({ tags }) => ({
      meetingTypeId: meetingTypeId || null,
      tags: [...tags.filter((tag) => tag !== PREDICTED), ...(percent === undefined ? [] : [PREDICTED])],
      ...(percent !== undefined && {
        embeddingPredictedMeetingTypeId: meetingTypeId ?? '',
        embeddingPredictedConfidence: percent,
      }),
    }));
    store.update(meetingContents, $id, ({ meetingNotes, ...before }) => ({
      ...contentsOfType(store, meetingTypeId, {
        ...before,
        meetingNotes: meetingNotes ?? [],
        isOwn: (note) => isOwnText(store, $id, nameOfNote(note), note.combinedNote ?? ''),
      }),
      noteLinks: noteLinksAfterChange(store, meeting, meetingTypeId, before.noteLinks),
    }));
  });
}
