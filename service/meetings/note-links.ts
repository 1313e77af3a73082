import type { Meeting } from '../../src/meetings/meeting.ts';
import type { NoteLink } from '../../src/meetings/meeting-details.ts';
import { noteLinksFor } from '../integrations/tracking-system.ts';
import { meetingTypes } from '../meeting-types/meeting-types.ts';
import type { Store } from '../server/store.ts';

type TypedMeeting = Pick<Meeting, 'teamId' | 'meetingTypeId'>;

const ACTION = 'noteAction';

/** The kind of activity as which the notes of a type's meetings are filed. */
const activityOf = (store: Store, { meetingTypeId }: TypedMeeting) =>
  (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.activityType) || null;

/**
 * What belongs to a linked meeting's notes in the tracking system. They are filed as the meeting's type says, unless
 * something else was chosen.
 */
export const noteLinksOf = (
  store: Store,
  meeting: TypedMeeting,
  chosen: Pick<NoteLink, 'id' | 'value'>[] = [],
): NoteLink[] =>
  noteLinksFor(store, meeting.teamId, [...chosen, { id: ACTION, value: activityOf(store, meeting) }]);

/** The links of a meeting that gets another type: what came from the one before goes with it. */
export function noteLinksAfterChange(
  store: Store,
  before: TypedMeeting,
  meetingTypeId: string | null,
  links: NoteLink[],
): NoteLink[] {
  // Only linked meetings have any.
  if (links.length === 0) return links;
  const isChosen = ({ id, value }: NoteLink) =>
    id !== ACTION || (value && value !== activityOf(store, before));
  return noteLinksOf(store, { ...before, meetingTypeId }, links.filter(isChosen));
}
