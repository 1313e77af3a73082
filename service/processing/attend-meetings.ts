import { botNameOf } from '../../src/meetings/bot-name.ts';
import { getDefaultEndTime, type Meeting } from '../../src/meetings/meeting.ts';
import { calendarEvents } from '../meetings/calendar-events.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { followCalendars } from '../meetings/follow-calendars.ts';
import { meetings } from '../meetings/meetings.ts';
import { preferenceOf } from '../preferences/member-preferences.ts';
import { connectBot, isMeetingPlatform } from '../recordings/sources.ts';
import { accounts, isActiveMember } from '../server/records.ts';
import type { Service } from '../server/routing.ts';
import { field, holdsOneOf, type Store } from '../server/store.ts';
import { startProcessing } from './processing.ts';

const DAY_MS = 24 * 60 * 60_000;

/** Longest time, in milliseconds, by which bots come early. */
const EARLIEST_MS = 60 * 60_000;

/** Meetings around now that haven't ended and of which the condition holds. Most planned ones are further away. */
const openMeetings = (store: Store, condition: string, ...values: string[]): Meeting[] =>
  store.findPage(
    meetings,
    [
      [
        `${field('startTime')} BETWEEN ? AND ?`,
        ...[-DAY_MS, EARLIEST_MS].map((away) => new Date(Date.now() + away).toISOString()),
      ],
      [`${field('status')} = 'created' AND ${field('deletionId')} IS NULL`],
      [condition, ...values],
    ],
    { orderBy: 'id', limit: -1 },
  );

const endOf = ({ startTime, endTime }: Meeting): number =>
  Date.parse(endTime || getDefaultEndTime(startTime));

/** Whether the bot of a planned meeting should be on its way. */
function isBotDue(store: Store, meeting: Meeting): boolean {
  const { $id, meetingUrl, startTime, activeSource } = meeting;
  const early =
    store.first(calendarEvents, { meetingId: $id })?.earlyJoinSeconds ??
    preferenceOf(store, meeting, 'botEarlyJoinTiming');
  const now = Date.now();
  const isTime = Date.parse(startTime) - early * 1000 <= now && now < endOf(meeting);
  const wasFed = store.first(feedingSources, { meetingId: $id }) !== undefined;
  return isTime && isMeetingPlatform(meetingUrl) && !activeSource && !wasFed;
}

/** Sends bots to the planned meetings that they join by themselves, and ends those whose time is over. */
export function attendMeetings(service: Service): void {
  const { store } = service;
  followCalendars(store);
  for (const meeting of openMeetings(store, holdsOneOf(field('tags')), '["autoJoin"]')) {
    const account = store.get(accounts, meeting.accountId);
    if (!account || !isBotDue(store, meeting) || !isActiveMember(store, meeting)) continue;
    const joinUrl = meeting.meetingUrl;
    const bot = { joinUrl, botName: botNameOf(account), finishOnTermination: true };
    connectBot({ store, caller: { account }, meeting }, bot);
  }
  for (const meeting of openMeetings(store, `${field('activeSource.type')} = 'bot'`)) {
    const source = store.get(feedingSources, meeting.activeSource?.sourceId ?? '');
    const isOver = endOf(meeting) <= Date.now();
    if (isOver && source?.details.finishOnTermination) startProcessing(service, meeting.$id);
  }
}
