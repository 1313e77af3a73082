import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { refuseOtherPages } from '../server/own-pages.ts';
import { Refusal } from '../server/refusal.ts';
import { anyone, type Call, get, post, type Route } from '../server/routing.ts';
import { noterraNumbers } from '../telephony/caller-ids.ts';
import { exchangeOf } from '../telephony/exchange.ts';
import { takeTypedCode } from '../telephony/verification-calls.ts';
import { outboxPage } from './outbox-page.ts';

/** What a form on the page does; a mistake in it is told there. */
const form =
  (take: (call: Call, field: (name: string) => string) => void) =>
  async (call: Call): Promise<Response> => {
    refuseOtherPages(call);
    const fields = await call.request.formData().catch(() => new FormData());
    try {
      take(call, (name) => String(fields.get(name) ?? ''));
    } catch (error) {
      if (error instanceof Refusal) return outboxPage(call, error.message);
      throw error;
    }
    return new Response(null, { status: 303, headers: { Location: '/outbox' } });
  };

const ring = form((call, field) => {
  const from = parsePhoneNumberFromString(field('from'), 'US');
  const to = noterraNumbers(call.store).find(({ $id }) => $id === field('to'));
  if (!from?.isValid() || !to) throw new Refusal(400, 'validation_error', 'This is no phone number.');
  exchangeOf(call).ring(from.number, to);
});

const hangUp = form((call, field) => {
  const exchange = exchangeOf(call);
  const ongoing = [...exchange.calls].find(({ record }) => record.$id === field('call'));
  if (ongoing) exchange.hangUp(ongoing);
});

export const outboxRoutes: Route[] = [
  get('/outbox', anyone, (call) => outboxPage(call)),
  post('/outbox/call', anyone, ring),
  post('/outbox/hang-up', anyone, hangUp),
  post(
    '/outbox/code',
    anyone,
    form(({ store }, field) => takeTypedCode(store, field('call'), field('code'))),
  ),
];
