import { array, object, string } from 'yup';
import type { WebhookEventType } from './webhooks.ts';

/** Rules for a webhook's fields in its two forms. */
export const webhookRules = object({
  name: string().trim().required('Name is required'),
  url: string()
    .trim()
    .required('URL is required')
    .test('well-formed', 'Must be a valid URL starting with https://', (url) => URL.canParse(url))
    .test('safe', 'The URL must start with https://', (url) => URL.parse(url)?.protocol === 'https:'),
  eventTypes: array(string<WebhookEventType>().required())
    .required('Event types are required')
    .min(1, 'Select at least one event type'),
});
