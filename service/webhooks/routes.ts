import { boolean, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { LONGEST_WEBHOOK_NAME } from '../../src/core/text-limits.ts';
import { aWebhookAddress, EVENT_TYPES, webhookRules } from '../../src/webhooks/webhook-rules.ts';
import { aLine } from '../server/a-line.ts';
import { Refusal } from '../server/refusal.ts';
import {
  type Asks,
  anyone,
  type Context,
  del,
  get,
  may,
  post,
  put,
  type Sends,
  type TeamContext,
} from '../server/routing.ts';
import type { Kind, Store } from '../server/store.ts';
import { samplePayloads } from './payload.ts';
import { deliveries, meetingOf, newSecret, readFile, retry, webhookEvents, webhooks } from './webhooks.ts';

const { subscriptions, deliveries: deliveryPaths, events } = paths.v1.teams.webhooks;

const owner = may('*');

const aWebhook = webhookRules.shape({
  name: aLine(LONGEST_WEBHOOK_NAME).required(),
  url: aWebhookAddress.max(2000),
});

const aChange = aWebhook.shape({
  status: string()
    .oneOf(['enabled', 'disabled'] as const)
    .required(),
  rollSecret: boolean().default(false),
});

/** Record of the team in the path. */
function find<Content extends { teamId: string }>(
  store: Store,
  kind: Kind<Content>,
  teamId: string,
  id: string,
) {
  const found = store.get(kind, id);
  if (found?.teamId !== teamId) throw new Refusal(404, 'not_found', 'This is not there any more.');
  return found;
}

type SubscriptionContext = Context<typeof subscriptions.getSubscription>;

const findWebhook = ({ store, params: { teamId, subscriptionId } }: SubscriptionContext) =>
  find(store, webhooks, teamId, subscriptionId);

/** Page of a list; pages are counted from 0. */
function pageOf<Row>(rows: Row[], { query }: Asks<'limit' | 'page'>): Row[] {
  const limit = Number(query.get('limit')) || 100;
  const start = Number(query.get('page')) * limit;
  return rows.slice(start, start + limit);
}

const listWebhooks = (context: TeamContext & Asks<'limit' | 'page'>) => ({
  subscriptions: pageOf(context.store.find(webhooks, { teamId: context.params.teamId }), context),
});

/** Deliveries of the team or of one webhook; newest first, as the page shows no more than the first hundred. */
function listDeliveries(context: TeamContext & Asks<'subscriptionId' | 'limit' | 'page'>) {
  const { store, params, query } = context;
  const subscriptionId = query.get('subscriptionId') ?? undefined;
  const found = store.find(deliveries, { teamId: params.teamId, subscriptionId });
  return { deliveries: pageOf(found.reverse(), context) };
}

async function createWebhook({
  store,
  params: { teamId },
  body,
}: Context<typeof subscriptions.createSubscription> & Sends<typeof aWebhook>) {
  return store.insert(webhooks, {
    teamId,
    ...(await body(aWebhook)),
    status: 'enabled',
    secret: newSecret(),
  });
}

async function changeWebhook(context: SubscriptionContext & Sends<typeof aChange>) {
  const { $id } = findWebhook(context);
  const { rollSecret, ...content } = await context.body(aChange);
  return context.store.update(webhooks, $id, rollSecret ? { ...content, secret: newSecret() } : content);
}

/** Deletes a webhook with its deliveries. */
function deleteWebhook(context: SubscriptionContext): void {
  const { $id: subscriptionId, teamId } = findWebhook(context);
  context.store.transaction(() => {
    context.store.remove(webhooks, subscriptionId);
    for (const { $id } of context.store.find(deliveries, { teamId, subscriptionId })) {
      context.store.remove(deliveries, $id);
    }
  });
}

/** Event with its meeting. A private meeting is read by nobody but its host, the team's owners included. */
function readEvent({ store, caller, params: { teamId, eventId } }: Context<typeof events.getEvent>) {
  const event = find(store, webhookEvents, teamId, eventId);
  const meeting = meetingOf(store, eventId);
  if (meeting?.private && meeting.accountId !== caller.account.$id) throw new Refusal(403, 'event_private');
  return event;
}

function getSamplePayload({ query }: Asks<'eventType'>) {
  const asked = EVENT_TYPES.find((type) => type === query.get('eventType'));
  if (!asked) throw new Refusal(400, 'validation_error');
  return samplePayloads[asked];
}

export const webhookRoutes = [
  get(subscriptions.listSubscriptions, owner, listWebhooks),
  post(subscriptions.createSubscription, owner, createWebhook),
  get(subscriptions.getSubscription, owner, findWebhook),
  put(subscriptions.updateSubscription, owner, changeWebhook),
  del(subscriptions.deleteSubscription, owner, deleteWebhook),

  get(deliveryPaths.listDeliveries, owner, listDeliveries),
  post(deliveryPaths.retryDelivery, owner, (context) => {
    const { teamId, deliveryId } = context.params;
    return retry(context, find(context.store, deliveries, teamId, deliveryId));
  }),
  get(events.getSamplePayload, owner, getSamplePayload),
  get(events.getEvent, owner, readEvent),
  get('/webhook-files/{eventId}/{fileId}', anyone, readFile),
];
