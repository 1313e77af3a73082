/*
 * Gives a team example webhooks and tells them of its latest completed meetings. The enabled ones
 * have to exist before the events are written, and the disabled one follows afterwards.
 */
import { meetings } from '../server/records.ts';
import type { Sending } from './payload.ts';
import { newSecret, tellWebhooks, webhooks, writeEvent } from './webhooks.ts';

const WEBHOOKS = [
  { name: 'Hiring Dashboard', url: 'https://dashboard.example/webhooks', status: 'enabled' },
  { name: 'Data Warehouse', url: 'https://warehouse.example/meetings/503', status: 'enabled' },
] as const;

const TOLD_MEETINGS = 8;

/** Adds three webhooks: one that works, one whose address doesn't answer well, and one that is switched off. */
export async function addSampleWebhooks(service: Sending, teamId: string): Promise<void> {
  const { store } = service;
  const add = (webhook: { name: string; url: string; status: 'enabled' | 'disabled' }) =>
    store.insert(webhooks, { teamId, eventTypes: ['meeting.completed'], secret: newSecret(), ...webhook });
  for (const webhook of WEBHOOKS) add(webhook);
  // ISO times sort correctly as text. The negative slice keeps the latest eight, oldest first, or
  // all if there are fewer.
  const last = store
    .find(meetings, { teamId, status: 'completed' })
    .sort((a, b) => a.endTime.localeCompare(b.endTime))
    .slice(-TOLD_MEETINGS);
  for (const { $id, endTime } of last) {
    // Awaited one by one, so deliveries arise in the order the meetings ended.
    tellWebhooks(service, $id, await writeEvent(service, 'meeting.completed', $id), endTime);
  }
  add({ name: 'Reporting Sheet', url: 'https://sheets.example/webhooks', status: 'disabled' });
}
