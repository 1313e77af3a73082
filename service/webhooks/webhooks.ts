import { randomBytes } from 'node:crypto';
import type { WebhookDelivery, WebhookSubscription } from '../../src/webhooks/webhooks.ts';
import { meetings } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import { type CompletedMeeting, filesOf, type MeetingFiles, payloadOf } from './payload.ts';

export const webhooks = kind<Omit<WebhookSubscription, '$id'> & { teamId: string }>('webhooks');
export const webhookEvents = kind<{ teamId: string; payload: CompletedMeeting }>('webhook-events');
export const deliveries = kind<
  Omit<WebhookDelivery, keyof Stored> & { teamId: string; subscriptionId: string }
>('webhook-deliveries');

export const newSecret = () => `whsec_${randomBytes(24).toString('base64url')}`;

/** Plays a delivery; nothing is sent. An address that ends in a status code answers with it, any other with 200. */
function deliver(url: string) {
  const lastAttemptResponseStatus = Number(/\/([1-5]\d\d)$/.exec(url)?.[1] ?? 200);
  const isTaken = Math.floor(lastAttemptResponseStatus / 100) === 2;
  return { lastAttemptResponseStatus, state: isTaken ? ('delivered' as const) : ('failed' as const) };
}

/** Tells the team's active webhooks of a completed meeting. One that is private stays with its owner. */
export function tellWebhooks(service: MeetingFiles, meetingId: string, at = new Date().toISOString()): void {
  const { store } = service;
  const meeting = store.get(meetings, meetingId);
  if (!meeting || meeting.private || meeting.deletionId) return;
  const { teamId } = meeting;
  const active = store.find(webhooks, { teamId, status: 'enabled' });
  if (active.length === 0) return;
  const payload = payloadOf(service, meeting);
  store.transaction(() => {
    const times = { $createdAt: at, $updatedAt: at };
    const { $id: eventId } = store.insert(webhookEvents, { teamId, payload, ...times });
    for (const { $id: subscriptionId, url } of active) {
      const delivery = { teamId, subscriptionId, eventId, attempts: 1, ...times };
      store.insert(deliveries, { ...delivery, ...deliver(url) });
    }
  });
}

/** Meeting of an event, as it stands by now. */
export const meetingOf = (store: Store, eventId: string) =>
  store.get(meetings, store.get(webhookEvents, eventId)?.payload.meeting.id ?? '');

/**
 * Sends a delivery again, to the webhook's present address, and returns it. One that has arrived isn't sent again, nor
 * is a meeting that was made private or deleted meanwhile.
 */
export function retry(service: MeetingFiles, { $id, eventId }: { $id: string; eventId: string }) {
  const { store } = service;
  const meeting = meetingOf(store, eventId);
  if (!meeting || meeting.deletionId) throw new Refusal(404, 'meeting_not_found');
  if (meeting.private) throw new Refusal(409, 'event_private');
  // The addresses of its files may have expired.
  store.update(webhookEvents, eventId, ({ payload }) => ({
    payload: { ...payload, ...filesOf(service, meeting) },
  }));
  return store.update(deliveries, $id, ({ state, attempts, subscriptionId }) => {
    const webhook = store.get(webhooks, subscriptionId);
    return state === 'delivered' || !webhook ? {} : { attempts: attempts + 1, ...deliver(webhook.url) };
  });
}
