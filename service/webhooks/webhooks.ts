import { randomBytes } from 'node:crypto';
import type { Meeting } from '../../src/meetings/meeting.ts';
import type { WebhookEventType } from '../../src/webhooks/webhook-rules.ts';
import type { WebhookDelivery, WebhookSubscription } from '../../src/webhooks/webhooks.ts';
import { attachmentFile } from '../meetings/attached-documents.ts';
import { addressOfRecording } from '../recordings/recordings.ts';
import { newId } from '../server/ids.ts';
import { meetings } from '../server/records.ts';
import { Refusal } from '../server/refusal.ts';
import type { Context } from '../server/routing.ts';
import { kind, type Store, type Stored } from '../server/store.ts';
import { type CompletedMeeting, filesOf, payloads, type Sending } from './payload.ts';

export const webhooks = kind<Omit<WebhookSubscription, '$id'> & { teamId: string }>('webhooks');
export const webhookEvents = kind<{ teamId: string; meetingId: string; payload: CompletedMeeting }>(
  'webhook-events',
  {
    isOfMeeting: true,
  },
);
export const deliveries = kind<
  Omit<WebhookDelivery, keyof Stored> & { teamId: string; meetingId: string; subscriptionId: string }
>('webhook-deliveries', { isOfMeeting: true });

export const newSecret = () => `whsec_${randomBytes(24).toString('base64url')}`;

/** Plays a delivery; nothing is sent. An address that ends in a status code answers with it, any other with 200. */
function deliver(url: string) {
  const lastAttemptResponseStatus = Number(/\/([1-5]\d\d)$/.exec(url)?.[1] ?? 200);
  const isTaken = Math.floor(lastAttemptResponseStatus / 100) === 2;
  return { lastAttemptResponseStatus, state: isTaken ? ('delivered' as const) : ('failed' as const) };
}

/** Meeting with the team's active webhooks that chose an event. One that is private stays with its owner. */
function findReceivers(store: Store, type: WebhookEventType, meetingId: string) {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || meeting.private || meeting.deletionId) return undefined;
  const receivers = store
    .find(webhooks, { teamId: meeting.teamId, status: 'enabled' })
    .filter(({ eventTypes }) => eventTypes.includes(type));
  return receivers.length > 0 ? { meeting, receivers } : undefined;
}

interface Event {
  eventId: string;
  payload: CompletedMeeting;
}

/** Writes what webhooks are to be told of a meeting; undefined where none is. */
export async function writeEvent(
  service: Sending,
  type: WebhookEventType,
  meetingId: string,
): Promise<Event | undefined> {
  const found = findReceivers(service.store, type, meetingId);
  const eventId = newId();
  return found && { eventId, payload: await payloads[type](service, found.meeting, eventId) };
}

/** Tells the team's active webhooks of a meeting what was written for them. */
export function tellWebhooks(
  { store }: Sending,
  meetingId: string,
  event: Event | undefined,
  at = new Date().toISOString(),
): void {
  // Somebody may have made it private since the event was written.
  const found = event && findReceivers(store, event.payload.type, meetingId);
  if (!found) return;
  const { eventId, payload } = event;
  const { meeting, receivers } = found;
  const { teamId } = meeting;
  store.transaction(() => {
    const times = { $createdAt: at, $updatedAt: at };
    store.insert(webhookEvents, { $id: eventId, teamId, meetingId, payload, ...times });
    for (const { $id: subscriptionId, url } of receivers) {
      const delivery = { teamId, meetingId, subscriptionId, eventId, attempts: 1, ...times };
      store.insert(deliveries, { ...delivery, ...deliver(url) });
    }
  });
}

/** Meeting of an event, as it stands by now. */
export const meetingOf = (store: Store, eventId: string) =>
  store.get(meetings, store.get(webhookEvents, eventId)?.meetingId ?? '');

/** Meeting of an event, refused if it was made private or deleted meanwhile. */
function findShown(store: Store, eventId: string): Meeting {
  const meeting = meetingOf(store, eventId);
  if (!meeting || meeting.deletionId) throw new Refusal(404, 'meeting_not_found');
  if (meeting.private) throw new Refusal(409, 'event_private');
  return meeting;
}

/**
 * Sends a delivery again, to the webhook's present address, and returns it. One that has arrived isn't sent again, nor
 * is a meeting that was made private or deleted meanwhile.
 */
export function retry(service: Sending, { $id, eventId }: { $id: string; eventId: string }) {
  const { store } = service;
  const meeting = findShown(store, eventId);
  // The addresses of its files work for another day.
  store.update(webhookEvents, eventId, ({ payload }) => ({
    payload: { ...payload, ...filesOf(service, meeting, eventId) },
  }));
  return store.update(deliveries, $id, ({ state, attempts, subscriptionId }) => {
    const webhook = store.get(webhooks, subscriptionId);
    return state === 'delivered' || !webhook ? {} : { attempts: attempts + 1, ...deliver(webhook.url) };
  });
}

/** Time for which an event's files can be read after it was sent. */
const FILES_MS = 24 * 3_600_000;

/** Sends whoever has received an event on to one of its files. The event's id, which nobody can guess, is the key. */
export function readFile(context: Context<'{eventId}/{fileId}'>): Response {
  const { store, files, params } = context;
  const { eventId, fileId } = params;
  const event = store.get(webhookEvents, eventId);
  if (!event || Date.now() - Date.parse(event.$updatedAt) > FILES_MS) throw new Refusal(404, 'not_found');
  const meeting = findShown(store, eventId);
  const attachment = meeting.documents.find(({ $id }) => $id === fileId);
  const address = attachment
    ? files.address(attachmentFile(meeting.$id, fileId), 'read', { download: attachment.filename })
    : fileId === 'recording' && !meeting.hasSampleTalk && addressOfRecording(context, meeting);
  if (!address) throw new Refusal(404, 'not_found');
  return new Response(null, { status: 302, headers: { Location: address } });
}
