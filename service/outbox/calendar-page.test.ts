/*
 * Drives the calendar page as a browser would, against a service held in memory: forms go in by
 * POST, and results are read from the page's text and from the store. Both tests share one store
 * and one app, so each adds its own owner and looks records up by team or meeting. The first
 * follows a bot from a planned event to a completed meeting, the second the calls of bots that
 * leave the meeting unfinished.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { connections, setConnection } from '../integrations/team-integrations.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { memberPreferencesId, savePreferences } from '../preferences/preferences.ts';
import { attendMeetings } from '../processing/attend-meetings.ts';
import { recordings } from '../recordings/recordings.ts';

const { service, store, app, add, ask } = serviceInMemory();

/**
 * Gives the status alone: 303 when a form was accepted, 400 when it was refused. The body is a
 * string, for which the content type must be named by hand.
 */
async function send(path: string, fields: Record<string, string>) {
  const headers = { origin: 'http://localhost:5000', 'content-type': 'application/x-www-form-urlencoded' };
  const body = String(new URLSearchParams(fields));
  return (await app.request(path, { method: 'POST', headers, body })).status;
}

it('plans a video call, tells what a bot does in it, and ends it', async () => {
  const { teamId, accountId } = add('Owner');
  setConnection(store, { teamId, accountId, key: 'microsoftOutlook' }, 'connected');
  savePreferences(store, memberPreferencesId(teamId, accountId), {
    ...{ autoJoinBotsExternal: true, botEarlyJoinTiming: 600, recordingMode: 'audio_only' },
    ...{ playAudioConsent: true, recordingConsentLanguageCode: 'de-DE', sendChatConsent: true },
  });
  const plan = {
    calendar: store.first(connections, { teamId })!.$id,
    title: 'Quick <Chat>',
    start: new Date(Date.now() + 120_000).toISOString(),
    minutes: '5',
    guests: 'ada.byron@mail.example',
    video: 'on',
  };
  // Each entry spoils one field of a plan that is otherwise valid, so a 400 can come from that
  // field alone.
  const wrong = [
    { start: '2020-01-01T10:00' },
    { start: '' },
    { minutes: '0' },
    { guests: 'ada' },
    { title: ' ' },
  ];
  for (const field of wrong) expect(await send('/calendar/plan', { ...plan, ...field })).toBe(400);
  expect(await send('/calendar/plan', plan)).toBe(303);

  attendMeetings(service);
  const meeting = store.first(meetings, { teamId, description: plan.title })!;
  expect(meeting.participants).toEqual(['Owner', 'Ada Byron']);
  const read = async () => (await app.request('/calendar')).text();
  expect(await read()).toContain('Waits to be let in.');
  const bot = store.first(feedingSources, { meetingId: meeting.$id })!;
  // Sets the bot's arrival back by a minute instead of waiting: the page then says that it
  // records, where it said before that it waits.
  store.update(feedingSources, bot.$id, {
    $createdAt: new Date(Date.now() - 60_000).toISOString(),
  } as object);
  const page = await read();
  for (const text of [
    'Quick &lt;Chat&gt;',
    'Records sound alone.',
    'Said in German: “Bitte beachten Sie',
    'Wrote in the chat',
  ]) {
    expect(page).toContain(text);
  }

  await send('/calendar/end-call', { meeting: meeting.$id });
  // Processing goes on after the form is answered, hence the wait of up to a minute.
  await vi.waitFor(() => expect(store.get(meetings, meeting.$id)?.status).toBe('completed'), 60_000);
  expect(store.get(recordings, meeting.$id)?.contentType).toBe('audio/webm');
  expect(await read()).toContain('No bot is in a call.');
});

it('ends the meeting of a bot that a member has sent, unless its page is open', async () => {
  const owner = add('Owner');
  const { sources, status } = endpoints.v1.teams.meetings;
  const bot = { joinUrl: 'https://zoom.us/j/1', botName: 'Bot', finishOnTermination: false };
  const [left, open] = [makeMeeting(store, owner).$id, makeMeeting(store, owner).$id];
  for (const id of [left, open]) await ask(owner, 'POST', sources.connectMeetingBot(owner.teamId, id), bot);
  // Asking for the status is what makes this meeting's page count as open; the other meeting is
  // never asked for.
  await ask(owner, 'GET', status.getStatus(owner.teamId, open));
  for (const meeting of [left, open]) await send('/calendar/end-call', { meeting });
  expect(store.get(meetings, left)?.status).toBe('pending');
  // The bot is gone, but the meeting stays as it was, for its page to go on with.
  expect(store.get(meetings, open)).toMatchObject({ status: 'created', activeSource: null });
});
