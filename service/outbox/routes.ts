/*
 * Connects the addresses of the outbox, calendar and tracking records to their handlers. A form's
 * post runs through form, which reads the fields, hands them to a small action and then either
 * redirects or shows the page again with the refusal. The actions find calls and numbers anew by
 * the ids that the page sent, so an outdated page can name something that is gone. A voicemail
 * message takes two posts to one address: the first begins it, the second brings the sound.
 */
import { parsePhoneNumberFromString } from 'libphonenumber-js/max';
import { breakConnection } from '../integrations/end-connection.ts';
import { meetings } from '../meetings/meetings.ts';
import { refuseOtherPages } from '../server/own-pages.ts';
import { Refusal } from '../server/refusal.ts';
import { aForm, anyone, anyoneWho, type Context, get, post, type SendsForm } from '../server/routing.ts';
import { answerBotPicture } from '../teams/cover-photos.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { exchangeOf } from '../telephony/exchange.ts';
import { playSound } from '../telephony/recording-consent.ts';
import { takeTypedCode } from '../telephony/verification-calls.ts';
import { greetingAddress, greetingOf } from '../telephony/voicemail-greetings.ts';
import { calendarPage, endVideoCall, planFromForm } from './calendar-page.ts';
import { outboxPage } from './outbox-page.ts';
import { trackingRecordPage } from './tracking-record-page.ts';

/** Handler for a form on the page, which also shows the form's mistakes. */
const form =
  (
    take: (context: Context, field: (name: string) => string) => void,
    page = outboxPage,
    address = '/outbox',
  ) =>
  async (context: Context & SendsForm): Promise<Response> => {
    // This comes before the body is read, so a refused request changes nothing.
    refuseOtherPages(context);
    const fields = await context.body(aForm);
    try {
      // A field that wasn't sent is read as an empty string. The action's result isn't awaited, so
      // it must throw its Refusal synchronously to be caught below.
      take(context, (name) => String(fields.get(name) ?? ''));
    } catch (error) {
      // Only a Refusal is the user's mistake and is shown on the page. Other errors go on to the
      // caller.
      if (error instanceof Refusal) return page(context, error.message);
      throw error;
    }
    // Status 303 makes the browser fetch the page with GET, so reloading it doesn't send the form
    // again.
    return new Response(null, { status: 303, headers: { Location: address } });
  };

const ring = form((context, field) => {
  // A number without a country code is read as one of the US: "(617) 555-0100" becomes
  // +16175550100. A leading plus overrides that.
  const from = parsePhoneNumberFromString(field('from'), 'US');
  const to = noterraNumbers(context.store).find(({ $id }) => $id === field('to'));
  if (!from?.isValid() || !to) throw new Refusal(400, 'validation_error', 'This is no phone number.');
  exchangeOf(context).ring(from.number, to);
});

const hangUp = form((context, field) => {
  const exchange = exchangeOf(context);
  const call = [...exchange.calls].find(({ record }) => record.$id === field('call'));
  // The call may have ended since the page was drawn. Then nothing is left to do, and the form
  // still succeeds.
  if (call) exchange.hangUp(call);
});

/** Plays the greeting of the member whom a caller doesn't reach. */
function playGreeting(context: Context<'/outbox/greeting/{callId}'>): Response {
  const { record } = exchangeOf(context).voicemail.find(context.params.callId);
  const greeting = greetingOf(context.store, record);
  // Without a greeting of the member's own, the standard sound is played.
  if (!greeting) return playSound('greeting');
  return new Response(null, { status: 302, headers: { Location: greetingAddress(context, greeting) } });
}

/** Lets in the caller who has reached a voicemail. */
const callerAtVoicemail = anyoneWho((context) => {
  refuseOtherPages(context);
  // The found call is dropped and nothing is returned, so only an error thrown here can turn the
  // request away.
  exchangeOf(context).voicemail.find(context.params.callId ?? '');
});

/** Takes a caller's message. Without its sound, the caller begins to speak. */
async function takeMessage(context: Context<'/outbox/message/{callId}'> & SendsForm): Promise<void> {
  const { callId } = context.params;
  const sound = (await context.body(aForm)).get('sound');
  const { voicemail } = exchangeOf(context);
  // The script appends a recorded blob, which arrives as a File. A missing or plain text "sound"
  // counts as the beginning of a message.
  if (sound instanceof File) await voicemail.takeMessage(callId, Buffer.from(await sound.arrayBuffer()));
  else voicemail.beginMessage(callId);
}

/** Answers with the picture that a meeting's bot shows in its call. */
function showBotPicture({ store, files, params }: Context<'/calendar/bot-picture/{meetingId}'>) {
  const meeting = store.get(meetings, params.meetingId);
  if (!meeting) throw new Refusal(404, 'not_found');
  return answerBotPicture(files, meeting);
}

/**
 * Both outcomes stay on the calendar: a mistake is shown on its page, and success leads back to
 * it.
 */
const calendarForm = (take: Parameters<typeof form>[0]) => form(take, calendarPage, '/calendar');

/**
 * The message route's limit leaves ample room: at the script's 32,000 bits a second, 180 seconds
 * of sound come to about 720,000 bytes.
 */
export const outboxRoutes = [
  get('/outbox', anyone, (context) => outboxPage(context)),
  get('/calendar', anyone, (context) => calendarPage(context)),
  get('/calendar/bot-picture/{meetingId}', anyone, showBotPicture),
  post('/calendar/plan', anyone, calendarForm(planFromForm)),
  post(
    '/calendar/end-call',
    anyone,
    calendarForm((context, field) => endVideoCall(context, field('meeting'))),
  ),
  get('/tracking-records/{recordId}', anyone, trackingRecordPage),
  post('/outbox/call', anyone, ring),
  post('/outbox/hang-up', anyone, hangUp),
  get('/outbox/greeting/{callId}', anyone, playGreeting),
  // Three minutes, as callers' browsers record them.
  post('/outbox/message/{callId}', callerAtVoicemail, takeMessage, { megabytes: 4 }),
  post(
    '/outbox/lock-out',
    anyone,
    form((context, field) => breakConnection(context, field('connection'))),
  ),
  post(
    '/outbox/code',
    anyone,
    form(({ store }, field) => takeTypedCode(store, field('call'), field('code'))),
  ),
];
