import type { Meeting } from '../../src/meetings/meeting.ts';
import type { NoteLink } from '../../src/meetings/meeting-details.ts';
import { noteLinksFor } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import type { Store } from '../server/store.ts';

type TypedMeeting = Pick<Meeting, 'teamId' | 'meetingTypeId'>;

const ACTION = 'noteAction';

/** Kind of activity that the notes of a type's meetings are filed as. */
const activityOf = (store: Store, { meetingTypeId }: TypedMeeting) =>
  (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.activityType) || null;

/**
 * Links of a meeting's notes in the tracking system. Unless chosen otherwise, the activity comes from the
 * meeting's type.
 */
export const noteLinksOf = (
  store: Store,
  meeting: TypedMeeting,
  chosen: Pick<NoteLink, 'id' | 'value'>[] = [],
): NoteLink[] =>
  noteLinksFor(store, meeting.teamId, [...chosen, { id: ACTION, value: activityOf(store, meeting) }]);

/** Links of a meeting that gets another type. The activity of the earlier type doesn't stay. */
export function noteLinksAfterChange(
  store: Store,
  before: TypedMeeting,
  meetingTypeId: string | null,
  links: NoteLink[],
): NoteLink[] {
  // Only linked meetings have links for their notes.
  if (links.length === 0) return links;
  const isChosen = ({ id, value }: NoteLink) =>
    id !== ACTION || (value && value !== activityOf(store, before));
  return noteLinksOf(store, { ...before, meetingTypeId }, links.filter(isChosen));
}
