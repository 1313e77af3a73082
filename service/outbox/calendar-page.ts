/*
 * Shows the connected calendars with their coming events, and the video calls that bots attend,
 * and carries out the page's two forms. `calendarPage` puts together what `videoCalls`, `planForm`
 * and `eventList` draw from the store. `planFromForm` checks all fields before it plans the event,
 * and throws a `Refusal` at the first that fails, so nothing is half planned. `endVideoCall`
 * either starts the processing of a meeting or takes its bot away and settles it.
 */
import { addMinutes } from 'date-fns/addMinutes';
import { format } from 'date-fns/format';
import { html } from 'hono/html';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import { definitionOf, findOption } from '../../src/preferences/preference-table.ts';
import { connections, isConnected } from '../integrations/team-integrations.ts';
import { comingEvents, isCalendar, planEvent } from '../meetings/calendar-events.ts';
import { MOST_GUESTS } from '../meetings/create-meeting.ts';
import { currentSource, feedingSources } from '../meetings/feeding-sources.ts';
import { followCalendars } from '../meetings/follow-calendars.ts';
import { meetingList, meetings, nameOfMeeting } from '../meetings/meetings.ts';
import { settleMeeting } from '../processing/left-meetings.ts';
import { startProcessing } from '../processing/processing.ts';
import { disconnectSource } from '../recordings/sources.ts';
import { ownPage, refreshing, time } from '../server/own-pages.ts';
import { accounts } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { CONSENTS } from '../telephony/spoken-texts.ts';

/**
 * The form, the list of events and `planFromForm` all ask here, so a calendar that was
 * disconnected leaves the page and is also refused when an old page still posts it.
 */
const openCalendars = (store: Store) =>
  store.find(connections).filter((connection) => isCalendar(connection.key) && isConnected(connection));

const nameOf = (store: Store, accountId = '') => store.get(accounts, accountId)?.name;

function planForm(store: Store) {
  // The latest first: it was connected to be tried.
  const calendars = openCalendars(store)
    .reverse()
    .map(
      ({ $id, key, accountId }) =>
        html`<option value="${$id}">${nameOf(store, accountId)}, ${findPart(key)?.integration}</option>`,
    );
  if (calendars.length === 0) return html`<p>Nobody has connected a calendar yet.</p>`;
  // A `datetime-local` field takes a time without a zone. It is written in the service's local
  // time, and `planFromForm` reads it back in the same: at 09:58:40 the form offers 10:03.
  const soon = format(addMinutes(new Date(), 5), "yyyy-MM-dd'T'HH:mm");
  return html`<form method="post" action="/calendar/plan">
    <label>Calendar <select name="calendar">${calendars}</select></label>
    <label>Title <input name="title" value="Call with Ingrid Solberg" required /></label>
    <label>Starts <input name="start" type="datetime-local" value="${soon}" required /></label>
    <label>Minutes <input name="minutes" type="number" min="1" max="480" value="5" required /></label>
    <label>E-mail addresses of guests <input name="guests" value="ingrid.solberg@mail.example" size="34" /></label>
    <label>Video call <input name="video" type="checkbox" checked /></label>
    <button>Plan</button>
  </form>`;
}

const languageName = (code: string) => findOption(definitionOf('recordingConsentLanguageCode'), code)?.name;

/** Video calls that a bot has joined or waits to join, as the people in them see it. */
function videoCalls(store: Store) {
  // A meeting leaves this list as soon as its status moves on from 'created', for instance when
  // its processing has begun.
  const attended = store.findPage(meetingList, [["sourceType = 'bot' AND status = 'created'"]], {
    orderBy: 'startTime DESC',
    limit: 50,
  });
  return attended.flatMap((meeting) => {
    const status = currentSource(store, meeting)?.options?.status;
    const source = store.get(feedingSources, meeting.activeSource?.sourceId ?? '');
    // Status 'created' alone doesn't prove a bot is there: once `endVideoCall` has disconnected
    // it, the meeting can keep that status with `activeSource` null. Such a meeting finds no
    // source and is left out.
    if (!source) return [];
    // `view` has three cases: null means sound alone, an empty or absent one sound and picture,
    // and any other text is added in brackets.
    const { botName, view, announcedIn, writesInChat } = source.details;
    // A bot that has paused is still in the call. Every other status, even none, is shown as
    // waiting.
    const isIn = status === 'recording' || status === 'paused';
    return html`<article>
      <img src="/calendar/bot-picture/${meeting.$id}" alt="" width="64" onerror="this.hidden = true" />
      <h3>${nameOfMeeting(meeting)}</h3>
      <small>${botName}, sent ${time(source.$createdAt)}</small>
      ${
        isIn
          ? html`<p>${status === 'paused' ? 'Has paused recording' : 'Records'} ${view === null ? 'sound alone' : `sound and picture${view ? ` (${view})` : ''}`}.</p>
              ${announcedIn ? html`<p>Said in ${languageName(announcedIn)}: “${CONSENTS[announcedIn]}”</p>` : ''}
              ${writesInChat ? html`<p>Wrote in the chat: “${botName} records this meeting to take notes.”</p>` : ''}`
          : html`<p>Waits to be let in.</p>`
      }
      <form method="post" action="/calendar/end-call">
        <button name="meeting" value="${meeting.$id}">End the call</button>
      </form>
    </article>`;
  });
}

/**
 * `comingEvents` isn't limited to open calendars, so events are matched here by system, account
 * and team together; the account alone wouldn't tell two of its calendars apart. Start times are
 * compared as text, which gives the right order only while they share one ISO form.
 */
function eventList(store: Store) {
  const calendars = openCalendars(store);
  return comingEvents(store)
    .filter(({ accountId, teamId, system }) =>
      calendars.some((one) => one.key === system && one.accountId === accountId && one.teamId === teamId),
    )
    .sort((a, b) => a.startTime.localeCompare(b.startTime))
    .map(
      ({ title, startTime, accountId, guests, meetingUrl }) => html`<article>
        <h3>${title}</h3>
        <small>${time(startTime)}${meetingUrl ? ', video call' : ''}</small>
        <p>${[nameOf(store, accountId), ...guests.map(({ name }) => name)].join(', ')}</p>
      </article>`,
    );
}

/** Page with the calendars of the world outside, and the video calls that take place. */
export async function calendarPage({ store }: Service, problem = ''): Promise<Response> {
  const calls = videoCalls(store);
  const content = html`${problem ? html`<p role="alert">${problem}</p>` : ''}
    <p><a href="/outbox">Phones and mails</a></p>
    <h2>Video Calls</h2>
    <div id="video-calls" data-live>${calls.length > 0 ? calls : html`<p>No bot is in a call.</p>`}</div>
    <h2>Calendars</h2>
    ${planForm(store)}
    <div id="events" data-live>${eventList(store)}</div>
    ${refreshing('/calendar')}`;
  // A page that tells of a problem is sent with status 400, so that the refusal shows in the
  // answer's status as well as in its text.
  return ownPage('Calendar', content, problem ? 400 : 200);
}

/**
 * Reads a field of the posted form by its name. It must give '' for one that wasn't sent: browsers
 * leave out an unticked checkbox, and `planFromForm` takes '' for "no video call".
 */
type Fields = (name: string) => string;

/** Guest with a name, which calendars have for everybody: "ada.byron@mail.example" is Ada Byron. */
const toGuest = (email: string) => ({
  email,
  name: email
    .replace(/@.*/, '')
    .split(/[._-]+/)
    .map((word) => word.charAt(0).toUpperCase() + word.slice(1))
    .join(' '),
});

export function planFromForm({ store }: Service, fields: Fields): void {
  const calendar = openCalendars(store).find(({ $id }) => $id === fields('calendar'));
  const start = new Date(fields('start'));
  const minutes = Number(fields('minutes'));
  const emails = fields('guests')
    .split(/[\s,;]+/)
    .filter(Boolean);
  if (!calendar?.accountId || !fields('title').trim())
    throw new Refusal(400, 'validation_error', 'A title is missing.');
  // Put as a negation on purpose: an empty or unreadable start has the time NaN, for which every
  // comparison is false. Asking whether the start is at or before now would let it through.
  if (!(start.getTime() > Date.now())) throw new Refusal(400, 'validation_error', 'This time has passed.');
  // The same bounds as in the form, checked again since a request needn't come from it. Text that
  // is no number becomes NaN and is refused, and an empty field becomes 0, which is too short.
  if (!(minutes >= 1 && minutes <= 480)) throw new Refusal(400, 'validation_error', 'This is no length.');
  if (!emails.every((email) => /^[^@]+@[^@]+$/.test(email))) {
    throw new Refusal(400, 'validation_error', 'This is no e-mail address.');
  }
  if (emails.length > MOST_GUESTS) throw new Refusal(400, 'validation_error', 'These are too many guests.');
  const { teamId, accountId, key: system } = calendar;
  planEvent(
    store,
    { teamId, accountId, system },
    {
      title: fields('title').trim(),
      start,
      minutes,
      guests: emails.map(toGuest),
      isVideoCall: fields('video') !== '',
    },
  );
  // Comes after `planEvent`, so that the new event is already there when this member's calendars
  // are followed.
  followCalendars(store, { teamId, accountId });
}

/** Has everybody leave a video call. Its bot leaves too, and ends the meeting if it was sent to do so. */
export function endVideoCall(service: Service, meetingId: string): void {
  const { store } = service;
  const meeting = store.get(meetings, meetingId);
  const source = store.get(feedingSources, meeting?.activeSource?.sourceId ?? '');
  // Unknown meetings, those that have moved on and those fed by something other than a bot are
  // left alone without an error. Pressing the button twice therefore does nothing the second time.
  if (meeting?.status !== 'created' || source?.type !== 'bot') return;
  if (source.details.finishOnTermination) startProcessing(service, meetingId);
  else {
    // The bot is taken away before the meeting is settled. Settling isn't awaited: this function
    // returns at once, and a failure goes to the console, not to the caller.
    disconnectSource({ store, meeting });
    // Without a page that goes on with the meeting, its notes are written now.
    settleMeeting(service, meetingId).catch(console.error);
  }
}
