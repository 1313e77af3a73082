import { addBusinessDays } from 'date-fns/addBusinessDays';
import { addMinutes } from 'date-fns/addMinutes';
import { set } from 'date-fns/set';
import { mailOf } from '../integrations/fill-tracking-system.ts';
import type { Guest } from '../people/held-with.ts';
import { newId } from '../server/ids.ts';
import { accounts, type MemberOfTeam, memberships } from '../server/records.ts';
import { type Condition, field, isEqual, kind, type Store, type Stored } from '../server/store.ts';

/** Calendar of a member in an outside system. */
export interface Calendar extends MemberOfTeam {
  /** Integration key of the system. */
  system: string;
}

export interface CalendarEvent extends Calendar {
  title: string;
  startTime: string;
  endTime: string;
  /** People who are invited besides the calendar's owner. */
  guests: Guest[];
  /** Whether all of them belong to the team. */
  isInternal: boolean;
  /** Address of the video call; empty without one. */
  meetingUrl: string;
  /** Meeting that Noterra has made of the event. */
  meetingId: string | null;
  /** Time of the calendar's own last change to that meeting; later changes are those of people. */
  keptAt?: string;
  /** Bot preferences that the meeting follows. */
  withBot?: boolean;
  earlyJoinSeconds?: number;
}

/** Events of the outside calendars, which nobody else keeps here. */
export const calendarEvents = kind<CalendarEvent>('calendar-events');

const DAY_MS = 24 * 60 * 60_000;

/**
 * Events of a member's calendars, or of all, that aren't over. None lasts longer than a day, so that years of past ones aren't
 * read.
 */
export function comingEvents(store: Store, member?: MemberOfTeam): (CalendarEvent & Stored)[] {
  const now = Date.now();
  const times = [now - DAY_MS, now].map((time) => new Date(time).toISOString());
  const isComing: Condition = [`${field('startTime')} > ? AND ${field('endTime')} > ?`, ...times];
  const areOf = member ? [isEqual('teamId', member.teamId), isEqual('accountId', member.accountId)] : [];
  return store.findPage(calendarEvents, [isComing, ...areOf], { orderBy: 'place', limit: -1 });
}

const VIDEO_ADDRESSES: Record<string, string> = {
  googleCalendar: 'https://meet.google.com/',
  microsoftOutlook: 'https://teams.microsoft.com/l/meetup-join/',
};

export const isCalendar = (system: string): boolean => system in VIDEO_ADDRESSES;

const colleaguesOf = (store: Store, { teamId, accountId }: MemberOfTeam): Guest[] =>
  store
    .find(memberships, { teamId, inactive: false })
    .filter((one) => one.accountId !== accountId)
    .flatMap((one) => store.get(accounts, one.accountId) ?? [])
    .map(({ name, email }) => ({ name: name || email, email }));

interface Plan {
  title: string;
  start: Date;
  minutes: number;
  guests: Guest[];
  isVideoCall: boolean;
}

export function planEvent(store: Store, calendar: Calendar, plan: Plan): CalendarEvent & Stored {
  const { title, start, minutes, guests, isVideoCall } = plan;
  const colleagues = colleaguesOf(store, calendar);
  return store.insert(calendarEvents, {
    ...calendar,
    title,
    guests,
    isInternal: guests.every(({ email }) => colleagues.some((colleague) => colleague.email === email)),
    startTime: start.toISOString(),
    endTime: addMinutes(start, minutes).toISOString(),
    meetingUrl: isVideoCall ? VIDEO_ADDRESSES[calendar.system] + newId().toLowerCase() : '',
    meetingId: null,
  });
}

/** Events of the coming days. The first one is soon enough to wait for. */
export function planUsualEvents(store: Store, calendar: Calendar): (CalendarEvent & Stored)[] {
  const now = set(new Date(), { seconds: 0, milliseconds: 0 });
  const at = (days: number, hours: number, minutes = 0) =>
    set(addBusinessDays(now, days), { hours, minutes });
  const person = (name: string): Guest => ({ name, email: mailOf(name) });
  const plans: [title: string, start: Date, minutes: number, guests: Guest[], isVideoCall: boolean][] = [
    ['Intro Call: Ingrid Solberg', addMinutes(now, 5), 5, [person('Ingrid Solberg')], true],
    ['Team Meeting', at(1, 9, 30), 30, colleaguesOf(store, calendar).slice(0, 5), true],
    ['Interview: Leila Haddad', at(1, 14), 45, [person('Leila Haddad')], true],
    ['Intake Call: Tidewater Energy', at(2, 11), 30, [person('Ewan Fraser')], true],
    ['Visit to Lumen Health', at(2, 15), 60, [person('Diego Santos')], false],
    ['Read résumés', at(3, 9), 60, [], false],
  ];
  return plans.map(([title, start, minutes, guests, isVideoCall]) =>
    planEvent(store, calendar, { title, start, minutes, guests, isVideoCall }),
  );
}
