import { isDeepStrictEqual } from 'node:util';
import { html, raw } from 'hono/html';
import { formatValue } from '../../src/fields/format-value.ts';
import { findPart } from '../../src/integrations/integration-catalog.ts';
import { capitalizeFirstLetter, hasText, NULL_DISPLAY_VALUE } from '../../src/ui/text.ts';
import { sumUp } from '../integrations/record-changes.ts';
import { RECORD_FIELDS, recordChanges, recordValues } from '../integrations/record-fields.ts';
import { contactIdOf, type TrackingRecord, trackingRecords } from '../integrations/tracking-system.ts';
import { meetings } from '../meetings/meetings.ts';
import { pushedNotes } from '../meetings/notes-push.ts';
import { publishedDocuments } from '../meetings/published-documents.ts';
import { ownPage, time } from '../server/own-pages.ts';
import type { Context } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { tasksOf } from '../server/text-tasks.ts';

const { cleanText } = tasksOf<typeof import('../models/clean-text.ts')>(
  new URL('../models/clean-text.ts', import.meta.url),
);

/** Delivery of a meeting to a record: notes, fields or a document. */
interface Delivery {
  what: string;
  meetingId: string;
  at: string;
  content: unknown;
  isTakenBack?: boolean;
}

/** Most meetings whose notes the page shows. */
const MOST_DELIVERIES = 50;

function deliveriesTo(store: Store, record: TrackingRecord): Delivery[] {
  const place = { teamId: record.teamId, contactId: contactIdOf(record) };
  const notes = store
    .find(pushedNotes, place)
    .slice(-MOST_DELIVERIES)
    .map(({ meetingId, $updatedAt: at, notes, links = [], transcript, destination, isTakenBack }) => ({
      what: 'Notes',
      meetingId,
      at,
      isTakenBack,
      content: html`${destination ? html`<small>Note Destination: ${destination}</small><br />` : ''}
      ${links.map(({ label, name }) => html`<small>${label}: ${name}</small><br />`)}
      ${notes
        .filter(({ text }) => hasText(text))
        .map(({ name, text }) => html`<h4>${name}</h4>${cleanText(text).then(raw)}`)}
      ${transcript ? html`<details><summary>Transcript</summary><p>${transcript}</p></details>` : ''}`,
    }));
  const changes = store.find(recordChanges, place).flatMap(({ meetingId, ...change }) => {
    // Others were made in the system itself.
    if (!meetingId) return [];
    const brought = RECORD_FIELDS[record.type]
      .filter(({ id }) => !isDeepStrictEqual(change.values[id], change.before?.[id]))
      .map((field) => [field.id, sumUp(field, [change], null)]);
    const isTakenBack = change.takenBack && brought.every(([, value]) => value === null);
    const content = fieldsTable(record, Object.fromEntries(brought));
    return brought.length > 0
      ? [{ what: 'Fields', meetingId, at: change.$createdAt, isTakenBack, content }]
      : [];
  });
  const documents = store
    .find(publishedDocuments, place)
    .map(({ meetingId, $updatedAt: at, name, text, isTakenBack }) => ({
      what: 'Document',
      meetingId,
      at,
      isTakenBack,
      content: html`<details><summary>${name}</summary>${cleanText(text).then(raw)}</details>`,
    }));
  return [...notes, ...changes, ...documents].sort((a, b) => b.at.localeCompare(a.at));
}

/** Name of a meeting for everybody who may see the record. */
function nameFor(store: Store, meetingId: string): string {
  const meeting = store.get(meetings, meetingId);
  if (!meeting || meeting.deletionId) return 'a deleted meeting';
  return meeting.private ? 'a private meeting' : meeting.description;
}

function whyTakenBack(store: Store, record: TrackingRecord, { what, meetingId }: Delivery): string {
  const { private: isPrivate, externalContactId, deletionId } = store.get(meetings, meetingId) ?? {};
  if (deletionId) return 'Noterra has taken this back, since the meeting was deleted.';
  if (isPrivate) return 'Noterra has taken this back, since the meeting became private.';
  if (externalContactId !== contactIdOf(record))
    return 'Noterra has taken this back, since the meeting belongs to another record.';
  return what === 'Fields'
    ? 'Noterra has taken this back, and proposes it in the meeting again.'
    : 'Noterra has taken this back, and will send it once it is corrected.';
}

const fieldsTable = ({ type }: TrackingRecord, values: Record<string, unknown>) => html`<table>
  ${RECORD_FIELDS[type]
    .filter(({ id }) => id in values)
    .map((field) => {
      const value = formatValue(field, values[field.id] as never, NULL_DISPLAY_VALUE);
      return html`<tr><th>${field.schema.description}</th><td>${value}</td></tr>`;
    })}
</table>`;

/** Page of a tracking system's record, with all that has reached it from Noterra, newest first. */
export function trackingRecordPage({ store, params }: Context<'{recordId}'>): Promise<Response> {
  const record = store.get(trackingRecords, params.recordId);
  if (!record) return ownPage('Not found', html`<p>There is no such record.</p>`, 404);
  const { name, type, number, emails, phoneNumbers, teamId } = record;
  const system = findPart(record.system)?.integration;
  const values = store.first(recordValues, { teamId, contactId: contactIdOf(record) })?.values ?? {};
  const deliveries = deliveriesTo(store, record);
  return ownPage(
    name,
    html`<main>
      <small>${system}, ${capitalizeFirstLetter(type)} ${number}</small>
      <h1>${name}</h1>
      <p>${[...emails, ...phoneNumbers].join('\n')}</p>
      ${fieldsTable(record, values)}
      <h2>Received from Noterra</h2>
      ${deliveries.length === 0 ? html`<p>Nothing has come yet.</p>` : ''}
      ${deliveries.map(
        (delivery) => html`<article>
          <h3>${delivery.what} of “${nameFor(store, delivery.meetingId)}”</h3>
          <small>${time(delivery.at)}</small>
          ${delivery.isTakenBack ? html`<p>${whyTakenBack(store, record, delivery)}</p>` : delivery.content}
        </article>`,
      )}
      <small>This page stands for that of ${system}. Nothing leaves this computer.</small>
    </main>`,
  );
}
