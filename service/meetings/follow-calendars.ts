import { INTEGRATION_TAGS } from '../../src/integrations/integration-catalog.ts';
import { toOneLine } from '../../src/ui/text.ts';
import { flagsOf } from '../integrations/integration-flags.ts';
import { connections, isConnected } from '../integrations/team-integrations.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { accounts, isActiveMember, type MemberOfTeam } from '../server/records.ts';
import type { Store, Stored } from '../server/store.ts';
import {
  type Calendar,
  type CalendarEvent,
  calendarEvents,
  comingEvents,
  isCalendar,
  planUsualEvents,
} from './calendar-events.ts';
import { addMeeting } from './create-meeting.ts';
import { meetingContents, meetings } from './meetings.ts';

type StoredEvent = CalendarEvent & Stored;

/** A meeting's tags with or without the one that has a bot join by itself. */
export const tagAutoJoin = (tags: string[], isOn: boolean): string[] => [
  ...tags.filter((tag) => tag !== 'autoJoin'),
  ...(isOn ? ['autoJoin'] : []),
];

function makeMeetingOf(store: Store, event: StoredEvent, withBot: boolean): void {
  const { $id: externalEventId, title, guests, startTime, endTime, meetingUrl } = event;
  const account = store.get(accounts, event.accountId);
  const source = INTEGRATION_TAGS.find(({ key }) => key === event.system);
  if (!account || !source) return;
  store.transaction(() => {
    const emails = guests.map(({ email }) => email);
    const choices = { description: title, participants: emails };
    const { $id: meetingId } = addMeeting({ store, caller: { account } }, event.teamId, choices);
    const participants = [account.name ?? '', ...guests.map(({ name }) => toOneLine(name))];
    const tags = tagAutoJoin([source.tag.value], withBot);
    const made = store.update(meetings, meetingId, {
      ...{ externalEventId, startTime, endTime, meetingUrl, participants, tags },
    });
    const earlyJoinSeconds = preferenceOf(store, event, 'botEarlyJoinTiming');
    store.update(calendarEvents, externalEventId, {
      ...{ meetingId, keptAt: made?.$updatedAt, withBot, earlyJoinSeconds },
    });
  });
}

/** Brings an event's meeting in line with the event and its owner's preferences. */
function followEvent(store: Store, event: StoredEvent, isWanted: boolean, withBot: boolean): void {
  if (!event.meetingId) {
    if (isWanted && Date.parse(event.startTime) > Date.now()) makeMeetingOf(store, event, withBot);
    return;
  }
  // Most meetings are in line. This is asked every second, so they aren't read.
  if (isWanted && withBot === event.withBot) return;
  const meeting = store.get(meetings, event.meetingId);
  if (meeting?.status !== 'created') return;
  const { $id, $updatedAt } = meeting;
  const contents = store.get(meetingContents, $id);
  const isUntouched = $updatedAt === event.keptAt && contents?.$updatedAt === contents?.$createdAt;
  if (!isWanted && isUntouched) {
    store.transaction(() => {
      store.remove(meetings, $id);
      store.remove(meetingContents, $id);
      store.update(calendarEvents, event.$id, { meetingId: null });
    });
  } else if (withBot !== event.withBot) {
    store.transaction(() => {
      const changed = store.update(meetings, $id, ({ tags }) => ({ tags: tagAutoJoin(tags, withBot) }));
      const keptAt = isUntouched ? changed?.$updatedAt : event.keptAt;
      store.update(calendarEvents, event.$id, { withBot, keptAt });
    });
  }
}

/** Events that a calendar's settings let become meetings. */
function importedEvents(store: Store, { teamId, system, accountId }: Calendar) {
  const choice = flagsOf(store, teamId, system, accountId).find(({ key }) => key === 'importedEvents')?.value;
  return ({ meetingUrl, guests }: CalendarEvent) =>
    choice === 'all' || meetingUrl !== '' || (choice === 'guests' && guests.length > 0);
}

/** Events that a bot joins by itself, as the calendar's owner prefers. */
function eventsWithBot(store: Store, calendar: Calendar) {
  const joinsInternal = preferenceOf(store, calendar, 'autoJoinBotsInternal');
  const joinsExternal = preferenceOf(store, calendar, 'autoJoinBotsExternal');
  return ({ meetingUrl, isInternal }: CalendarEvent) =>
    meetingUrl !== '' && (isInternal ? joinsInternal : joinsExternal);
}

const idOf = ({ teamId, system, accountId }: Calendar) => `${teamId} ${system} ${accountId}`;

/**
 * Brings the planned meetings of a member, or of all, in line with their calendars. Disconnected calendars take theirs
 * along, except for those that people have worked on.
 */
export function followCalendars(store: Store, member?: MemberOfTeam): void {
  const coming = Map.groupBy(comingEvents(store, member), idOf);
  for (const { teamId, key: system, accountId = '', status } of store.find(connections, member)) {
    // A calendar that no longer answers tells nothing new.
    if (!isCalendar(system) || status === 'error') continue;
    const calendar = { teamId, accountId, system };
    const isOpen = isConnected({ status }) && isActiveMember(store, calendar);
    const isImported = importedEvents(store, calendar);
    const isWithBot = eventsWithBot(store, calendar);
    const events = isOpen
      ? (coming.get(idOf(calendar)) ?? planUsualEvents(store, calendar))
      : store.find(calendarEvents, calendar);
    for (const event of events) {
      followEvent(store, event, isOpen && isImported(event), isWithBot(event));
      // Past events of a calendar that has gone are looked at once.
      if (!isOpen && Date.parse(event.endTime) < Date.now()) store.remove(calendarEvents, event.$id);
    }
  }
}
