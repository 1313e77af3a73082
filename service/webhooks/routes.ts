/*
 * Serves the requests by which a team manages its webhooks and looks into their deliveries and
 * events. The table at the end ties each path to a permission and a handler. Handlers that work on
 * one record fetch it through find, which compares its team with the one in the path, before they
 * change or return it. Bodies are checked against the two schemas, and refusals are thrown as
 * errors. Only the path for files is open to anyone, which leaves the decision to readFile.
 */
import { boolean, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { LONGEST_WEBHOOK_NAME } from '../../src/core/text-limits.ts';
import { aWebhookAddress, EVENT_TYPES, webhookRules } from '../../src/webhooks/webhook-rules.ts';
import { aLine } from '../server/a-line.ts';
import { checkRoom } from '../server/check-room.ts';
import { inPortions } from '../server/let-others-work.ts';
import { readPage } from '../server/read-page.ts';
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
import { isEqual, type Kind, NEWEST_FIRST, OLDEST_FIRST, type Store } from '../server/store.ts';
import { samplePayloads } from './payload.ts';
import { deliveries, meetingOf, newSecret, readFile, retry, webhookEvents, webhooks } from './webhooks.ts';

const { subscriptions, deliveries: deliveryPaths, events } = paths.v1.teams.webhooks;

const owner = may('*');

const aWebhook = webhookRules.shape({
  name: aLine(LONGEST_WEBHOOK_NAME).required(),
  url: aWebhookAddress.max(2000),
});

/**
 * Builds on the rules for a new webhook, so a change has to send the name again along with the
 * status. Leaving out rollSecret keeps the secret.
 */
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
  // A missing record has no teamId either, so one comparison covers both cases. A record of
  // another team gets the same answer as one that never existed.
  if (found?.teamId !== teamId) throw new Refusal(404, 'not_found', 'This is not there any more.');
  return found;
}

type SubscriptionContext = Context<typeof subscriptions.getSubscription>;

const findWebhook = ({ store, params: { teamId, subscriptionId } }: SubscriptionContext) =>
  find(store, webhooks, teamId, subscriptionId);

const USUAL_PAGE = 100;

const listWebhooks = ({ store, params, query }: TeamContext & Asks<'limit' | 'page'>) => ({
  subscriptions: store.findPage(webhooks, [isEqual('teamId', params.teamId)], {
    orderBy: OLDEST_FIRST,
    ...readPage(query, USUAL_PAGE),
  }),
});

/** Deliveries of the team or of one webhook; newest first, as the page shows no more than the first hundred. */
function listDeliveries({ store, params, query }: TeamContext & Asks<'subscriptionId' | 'limit' | 'page'>) {
  // The team always limits the list and a webhook only narrows it further, so the id of another
  // team's webhook brings up none of that team's deliveries.
  const wanted = [isEqual('teamId', params.teamId)];
  const subscriptionId = query.get('subscriptionId');
  if (subscriptionId !== null) wanted.push(isEqual('subscriptionId', subscriptionId));
  const page = { orderBy: NEWEST_FIRST, ...readPage(query, USUAL_PAGE) };
  return { deliveries: store.findPage(deliveries, wanted, page) };
}

/** Most webhooks of a team; its page shows no more. */
const MOST_WEBHOOKS = 100;

async function createWebhook({
  store,
  params: { teamId },
  body,
}: Context<typeof subscriptions.createSubscription> & Sends<typeof aWebhook>) {
  // The body is awaited before the room is checked. Nothing is awaited from the check to the
  // insert, so two requests at once can't both take the last place.
  const webhook = await body(aWebhook);
  checkRoom(store, webhooks, teamId, MOST_WEBHOOKS);
  // Status and secret follow the spread, so that nothing in the body can set them.
  return store.insert(webhooks, { teamId, ...webhook, status: 'enabled', secret: newSecret() });
}

async function changeWebhook(context: SubscriptionContext & Sends<typeof aChange>) {
  const { $id } = findWebhook(context);
  // rollSecret is an instruction and not part of the record, so it is taken out before the rest is
  // stored.
  const { rollSecret, ...content } = await context.body(aChange);
  return context.store.update(webhooks, $id, rollSecret ? { ...content, secret: newSecret() } : content);
}

/** Deletes a webhook after its deliveries, of which there may be many. */
async function deleteWebhook(context: SubscriptionContext): Promise<void> {
  const { store } = context;
  const { $id } = findWebhook(context);
  // A function rather than a list, since it is asked twice: before the portions and again at the
  // end.
  const findDeliveries = () => store.findIds(deliveries, [isEqual('subscriptionId', $id)], OLDEST_FIRST);
  const remove = (ids: string[]) =>
    store.transaction(() => {
      for (const id of ids) store.remove(deliveries, id);
    });
  // Each portion is a transaction of its own. If the work breaks off, the webhook is still there
  // and can be deleted again.
  await inPortions(findDeliveries(), 50, remove);
  // The webhook and the deliveries written in the meantime go together, so none is left without
  // its webhook. As remove opens a transaction too, the store has to allow one inside another.
  store.transaction(() => {
    store.remove(webhooks, $id);
    // A meeting may have ended meanwhile.
    remove(findDeliveries());
  });
}

/** Event with its meeting. A private meeting is read by nobody but its host, the team's owners included. */
function readEvent({ store, caller, params: { teamId, eventId } }: Context<typeof events.getEvent>) {
  // Looked up by team first: an event of another team gives 404 before its meeting is considered.
  const event = find(store, webhookEvents, teamId, eventId);
  const meeting = meetingOf(store, eventId);
  if (meeting?.private && meeting.accountId !== caller.account.$id) throw new Refusal(403, 'event_private');
  return event;
}

function getSamplePayload({ query }: Asks<'eventType'>) {
  // Searching the known types turns any text into a valid key or nothing. A missing or unknown
  // type gives 400 instead of an empty answer.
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
    // The delivery is matched with the team here, before retry gets it.
    return retry(context, find(context.store, deliveries, teamId, deliveryId));
  }),
  get(events.getSamplePayload, owner, getSamplePayload),
  get(events.getEvent, owner, readEvent),
  get('/webhook-files/{eventId}/{fileId}', anyone, readFile),
];
