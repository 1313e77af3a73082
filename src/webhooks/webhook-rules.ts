import { array, object, string } from 'yup';

/** Titles of the events that a webhook can receive. */
export const eventTitle = { 'meeting.completed': 'Meeting Completed' };

export type WebhookEventType = keyof typeof eventTitle;

export const EVENT_TYPES = Object.keys(eventTitle) as WebhookEventType[];

/** Rule for the address that a webhook calls. */
export const aWebhookAddress = string()
  .trim()
  .required('URL is required')
  .test('well-formed', 'Must be a valid URL starting with https://', (url) => URL.canParse(url))
  .test('safe', 'The URL must start with https://', (url) => URL.parse(url)?.protocol === 'https:');

/** Rules for a webhook's fields, for its two forms and for the service, which checks them again. */
export const webhookRules = object({
  name: string().trim().required('Name is required'),
  url: aWebhookAddress,
  eventTypes: array(string().oneOf(EVENT_TYPES).required())
    .required('Event types are required')
    .min(1, 'Select at least one event type'),
});
