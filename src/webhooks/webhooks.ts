import { queryOptions, useQuery } from '@tanstack/react-query';
import { changeStored } from '../core/api/change-stored.ts';
import { instance } from '../core/api/client.ts';
import { endpoints } from '../core/api/endpoints.ts';
import { useChange } from '../core/change.ts';
import type { WebhookEventType } from './webhook-rules.ts';

/** An address of the team that receives a message when something happens. */
export interface WebhookSubscription {
  $id: string;
  name: string;
  url: string;
  eventTypes: WebhookEventType[];
  status: 'enabled' | 'disabled';
  /** Proves to the receiver that a message comes from Noterra. */
  secret: string;
}

/** The sending of one event to one webhook, with all its attempts. */
export interface WebhookDelivery {
  $id: string;
  eventId: string;
  state: 'delivered' | 'failed';
  attempts: number;
  /** Status code of the receiver's last answer; absent before the first one. */
  lastAttemptResponseStatus?: number | null;
  $updatedAt: string;
}

interface SubscriptionIds {
  teamId: string;
  subscriptionId: string;
}

/** The only page that is read: no screen shows more of a list. */
const FIRST_PAGE = { page: 0, limit: 100 };

const { subscriptions: paths, deliveries: deliveryPaths, events: eventPaths } = endpoints.v1.teams.webhooks;

async function listWebhookSubscriptions(teamId: string): Promise<WebhookSubscription[]> {
  return (await instance.get(paths.listSubscriptions(teamId), { params: FIRST_PAGE })).data.data
    .subscriptions;
}

const LIST_SUBSCRIPTIONS_QUERY_KEY = 'list-webhook-subscriptions';

const webhookSubscriptionsQuery = (teamId: string) =>
  queryOptions({
    queryKey: [LIST_SUBSCRIPTIONS_QUERY_KEY, teamId, FIRST_PAGE.page, FIRST_PAGE.limit],
    queryFn: () => listWebhookSubscriptions(teamId),
  });

/** The team's webhooks; only owners may read them. */
export const useWebhookSubscriptions = (teamId: string) =>
  useQuery({ ...webhookSubscriptionsQuery(teamId), refetchOnMount: 'always' });

async function getWebhookSubscription({
  teamId,
  subscriptionId,
}: SubscriptionIds): Promise<WebhookSubscription> {
  return (await instance.get(paths.getSubscription(teamId, subscriptionId))).data.data;
}

const subscriptionKey = (teamId: string, subscriptionId: string) => [
  'webhook-subscription',
  teamId,
  subscriptionId,
];

export const useGetWebhookSubscriptionById = (ids: SubscriptionIds) =>
  useQuery({
    queryKey: subscriptionKey(ids.teamId, ids.subscriptionId),
    queryFn: () => getWebhookSubscription(ids),
    // Not cached: "Back" must not show a deleted webhook.
    gcTime: 0,
  });

async function listWebhookDeliveries({
  teamId,
  subscriptionId,
}: SubscriptionIds): Promise<WebhookDelivery[]> {
  const path = deliveryPaths.listDeliveries(teamId);
  return (await instance.get(path, { params: { ...FIRST_PAGE, subscriptionId } })).data.data.deliveries;
}

const deliveriesKey = ({ teamId, subscriptionId }: SubscriptionIds) => [
  'webhook-deliveries',
  teamId,
  subscriptionId,
];

/** A webhook's deliveries, newest first. */
export const useListWebhooksDeliveries = (ids: SubscriptionIds) =>
  useQuery({
    queryKey: deliveriesKey(ids),
    queryFn: () => listWebhookDeliveries(ids),
    refetchOnMount: 'always',
  });

/** The event behind a delivery; it never changes. */
export const useGetWebhookDeliveryEvent = (teamId: string, eventId: string) =>
  useQuery({
    queryKey: ['webhook-event', teamId, eventId],
    queryFn: async () => (await instance.get(eventPaths.getEvent(teamId, eventId))).data.data,
    staleTime: 'static',
  });

/** An example of the message for an event type. */
export const useGetPayloadSample = (teamId: string, eventType = '') =>
  useQuery({
    queryKey: ['event-payload-sample', teamId, eventType],
    queryFn: async () =>
      (await instance.get(eventPaths.getSamplePayload(teamId), { params: { eventType } })).data.data,
    enabled: eventType !== '',
    staleTime: 'static',
  });

const refresh = ({ teamId, subscriptionId }: { teamId: string; subscriptionId?: string }) => [
  [LIST_SUBSCRIPTIONS_QUERY_KEY, teamId],
  ...(subscriptionId ? [subscriptionKey(teamId, subscriptionId)] : []),
];

type NewWebhook = Pick<WebhookSubscription, 'name' | 'url' | 'eventTypes'>;

async function addWebhookSubscription({ teamId, ...content }: NewWebhook & { teamId: string }) {
  await instance.post(paths.createSubscription(teamId), content);
}

export const useAddWebhookSubscription = () =>
  useChange(addWebhookSubscription, {
    success: 'Webhook subscription added successfully',
    refresh: ({ teamId }) => refresh({ teamId }),
    showsError: true,
  });

type WebhookChange = Partial<Omit<WebhookSubscription, '$id' | 'secret'>> & {
  /** Replaces the secret; the old one is invalid from then on. */
  rollSecret?: boolean;
};

/** Changes a webhook. The service takes whole records, so a colleague's changes are read first. */
async function updateWebhookSubscription({
  teamId,
  subscriptionId,
  change,
}: SubscriptionIds & { change: WebhookChange }): Promise<void> {
  await changeStored(async (unlessOvertaken) => {
    const { name, url, eventTypes, status } = await getWebhookSubscription({ teamId, subscriptionId });
    const content = { name, url, eventTypes, status, rollSecret: false, ...change };
    await instance.put(paths.updateSubscription(teamId, subscriptionId), content, unlessOvertaken);
  });
}

export const useUpdateWebhookSubscription = () =>
  useChange(updateWebhookSubscription, {
    success: 'Webhook subscription updated successfully',
    failure: 'Error updating webhook subscription',
    refresh,
  });

async function deleteWebhookSubscription({ teamId, subscriptionId }: SubscriptionIds) {
  await instance.delete(paths.deleteSubscription(teamId, subscriptionId));
}

export const useDeleteWebhookSubscription = () =>
  useChange(deleteWebhookSubscription, {
    success: 'Webhook subscription deleted successfully',
    failure: 'Error deleting webhook subscription',
    refresh: ({ teamId }) => refresh({ teamId }),
  });

async function retryWebhookDelivery({ teamId, deliveryId }: SubscriptionIds & { deliveryId: string }) {
  const path = deliveryPaths.retryDelivery(teamId, deliveryId);
  const { data } = await instance.post(path);
  if (data?.data?.state === 'failed') throw new Error('delivery_failed');
}

export const useRetryDelivery = () =>
  useChange(retryWebhookDelivery, {
    success: 'Retried succesffully',
    refresh: (ids) => [deliveriesKey(ids)],
  });
