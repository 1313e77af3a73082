import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { personsHeldWith, removeUnnamed } from '../people/held-with.ts';
import { persons } from '../people/persons.ts';
import { readAll } from '../server/read-long-lists.ts';
import { holdsOneOf, type Store } from '../server/store.ts';
import { calendarEvents } from './calendar-events.ts';
import { meetingList, meetings } from './meetings.ts';

/**
 * Sets the persons with whom an ended meeting was held. Private ones have none, since persons belong to the
 * team.
 */
export function setPersonsMet(store: Store, meetingId: string): void {
  store.transaction(() => {
    const meeting = store.get(meetings, meetingId);
    if (!meeting || isLive(meeting) || meeting.status === 'cancelled') return;
    const guests = store.first(calendarEvents, { meetingId })?.guests ?? [];
    const personIds = meeting.private ? [] : personsHeldWith(store, meeting, guests);
    store.update(meetings, meetingId, { personIds });
    const isHeldWith = (personId: string) =>
      store.count(meetingList, [
        ['teamId = ?', meeting.teamId],
        [holdsOneOf('personIds'), JSON.stringify([personId])],
      ]) > 0;
    if (meeting.private) return;
    const [onlyId] = personIds.length === 1 ? personIds : [];
    for (const personId of meeting.personIds) removeUnnamed(store, personId, isHeldWith, onlyId);
  });
}

/**
 * Meetings with their participants by name. Calendars give names; a meeting that began here knows only
 * addresses, so its host and persons are named.
 */
export async function withParticipants(store: Store, found: Meeting[]): Promise<Meeting[]> {
  const isUnnamed = ({ participants, emails }: Meeting) => {
    const addresses = new Set(emails);
    return participants.every((one) => addresses.has(one));
  };
  const unnamed = new Set(found.filter(isUnnamed));
  const known = await readAll(
    store,
    persons,
    [...unnamed].flatMap(({ personIds }) => personIds),
  );
  return found.map((meeting) => {
    if (!unnamed.has(meeting)) return meeting;
    const names = meeting.personIds.flatMap((personId) => {
      const { firstName = '', lastName = '', phoneNumbers = [] } = known.get(personId) ?? {};
      return `${firstName} ${lastName}`.trim() || phoneNumbers[0]?.value || [];
    });
    return {
      ...meeting,
      participants: [meeting.hostName, ...(names.length > 0 ? names : meeting.participants)],
    };
  });
}
