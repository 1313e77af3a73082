import { randomBytes } from 'node:crypto';
import type { WebhookDelivery, WebhookEvent, WebhookSubscription } from '../../src/webhooks/webhooks.ts';
import { meetings } from '../server/records.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import { payloadOf } from './payload.ts';

export const webhooks = kind<Omit<WebhookSubscription, '$id'> & { teamId: string }>('webhooks');
export const webhookEvents = kind<Pick<WebhookEvent, 'payload'> & { teamId: string }>('webhook-events');
export const deliveries = kind<
  Omit<WebhookDelivery, keyof Stored> & { teamId: string; subscriptionId: string }
>('webhook-deliveries');

export const newSecret = () => `whsec_${randomBytes(24).toString('base64url')}`;

/** Nothing is sent: an address that ends in a status code counts as answering with it, any other with 200. */
function deliver(url: string) {
  const lastAttemptResponseStatus = Number(/\/([1-5]\d\d)$/.exec(url)?.[1] ?? 200);
  const isTaken = Math.floor(lastAttemptResponseStatus / 100) === 2;
  return { lastAttemptResponseStatus, state: isTaken ? ('delivered' as const) : ('failed' as const) };
}

/** Tells the team's active webhooks of a completed meeting. One that is private stays with its owner. */
export function tellWebhooks(store: Store, meetingId: string, at = new Date().toISOString()): void {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || meeting.private) return;
  const { teamId } = meeting;
  const active = store.find(webhooks, { teamId, status: 'enabled' });
  if (active.length === 0) return;
  const payload = payloadOf(store, meeting);
  store.transaction(() => {
    const times = { $createdAt: at, $updatedAt: at };
    const { $id: eventId } = store.insert(webhookEvents, { teamId, payload, ...times });
    for (const { $id: subscriptionId, url } of active) {
      const delivery = { teamId, subscriptionId, eventId, attempts: 1, ...times };
      store.insert(deliveries, { ...delivery, ...deliver(url) });
    }
  });
}

/** Goes to the webhook's address as it is now. What has arrived isn't sent again. */
export function retry(store: Store, deliveryId: string): void {
  store.update(deliveries, deliveryId, ({ state, attempts, subscriptionId }) => {
    const webhook = store.get(webhooks, subscriptionId);
    return state === 'delivered' || !webhook ? {} : { attempts: attempts + 1, ...deliver(webhook.url) };
  });
}
