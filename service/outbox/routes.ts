import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { breakConnection } from '../integrations/broken-connections.ts';
import { refuseOtherPages } from '../server/own-pages.ts';
import { Refusal } from '../server/refusal.ts';
import { anyone, type Context, get, post, type Route } from '../server/routing.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { exchangeOf } from '../telephony/exchange.ts';
import { takeTypedCode } from '../telephony/verification-calls.ts';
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
  async (context: Context): Promise<Response> => {
    refuseOtherPages(context);
    const fields = await context.request.formData().catch(() => new FormData());
    try {
      take(context, (name) => String(fields.get(name) ?? ''));
    } catch (error) {
      if (error instanceof Refusal) return page(context, error.message);
      throw error;
    }
    return new Response(null, { status: 303, headers: { Location: address } });
  };

const ring = form((context, field) => {
  const from = parsePhoneNumberFromString(field('from'), 'US');
  const to = noterraNumbers(context.store).find(({ $id }) => $id === field('to'));
  if (!from?.isValid() || !to) throw new Refusal(400, 'validation_error', 'This is no phone number.');
  exchangeOf(context).ring(from.number, to);
});

const hangUp = form((context, field) => {
  const exchange = exchangeOf(context);
  const call = [...exchange.calls].find(({ record }) => record.$id === field('call'));
  if (call) exchange.hangUp(call);
});

const calendarForm = (take: Parameters<typeof form>[0]) => form(take, calendarPage, '/calendar');

export const outboxRoutes: Route[] = [
  get('/outbox', anyone, (context) => outboxPage(context)),
  get('/calendar', anyone, (context) => calendarPage(context)),
  post('/calendar/plan', anyone, calendarForm(planFromForm)),
  post(
    '/calendar/end-call',
    anyone,
    calendarForm((context, field) => endVideoCall(context, field('meeting'))),
  ),
  get('/tracking-records/{recordId}', anyone, trackingRecordPage),
  post('/outbox/call', anyone, ring),
  post('/outbox/hang-up', anyone, hangUp),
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
