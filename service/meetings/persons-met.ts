import type { Meeting } from '../../src/meetings/meeting.ts';
import { isLive } from '../../src/meetings/meeting-states.ts';
import { personsHeldWith, removeUnnamed } from '../people/held-with.ts';
import { persons } from '../people/persons.ts';
import { inPortions } from '../server/let-others-work.ts';
import { field, holdsOneOf, type Store } from '../server/store.ts';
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

/** Names of persons, or else their numbers. All else that is known of them stays in the database: it can be long. */
async function namesOf(store: Store, personIds: string[]): Promise<Map<string, string>> {
  const found = await inPortions([...new Set(personIds)], 50, (ids) =>
    store.query<Record<'id' | 'firstName' | 'lastName' | 'phoneNumber', string>>(
      `SELECT id, ifnull(${field('firstName')}, '') AS firstName, ifnull(${field('lastName')}, '') AS lastName,
           ifnull(${field('phoneNumbers[0].value')}, '') AS phoneNumber
         FROM records WHERE kind = ? AND id IN (SELECT value FROM json_each(?))`,
      ...[persons.name, JSON.stringify(ids)],
    ),
  );
  return new Map(
    found
      .flat()
      .map(({ id, firstName, lastName, phoneNumber }) => [
        id,
        `${firstName} ${lastName}`.trim() || phoneNumber,
      ]),
  );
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
  const known = await namesOf(
    store,
    [...unnamed].flatMap(({ personIds }) => personIds),
  );
  return found.map((meeting) => {
    if (!unnamed.has(meeting)) return meeting;
    const names = meeting.personIds.flatMap((personId) => known.get(personId) || []);
    return {
      ...meeting,
      participants: [meeting.hostName, ...(names.length > 0 ? names : meeting.participants)],
    };
  });
}
