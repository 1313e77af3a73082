import type { LinkedContact, NoteLink } from '../../src/meetings/meeting-details.ts';
import { Refusal } from '../server/refusal.ts';
import { kind, type Store } from '../server/store.ts';
import { findConnection, isConnected } from './team-integrations.ts';

/** Key of the applicant-tracking system that the sample team has connected. */
export const TRACKING_SYSTEM = 'bullhorn';

export interface TrackingRecord {
  teamId: string;
  /** Number within the record's own kind, as the outside system counts. */
  number: string;
  type: 'candidate' | 'contact' | 'job';
  name: string;
  emails: string[];
  phoneNumbers: string[];
}

export const trackingRecords = kind<TrackingRecord>('tracking-records');

function isCutOff(store: Store, teamId: string): boolean {
  const connection = findConnection(store, teamId, TRACKING_SYSTEM);
  return connection !== undefined && !isConnected(connection);
}

/** Records that the team can find: none once the system is disconnected. */
export const trackingRecordsOf = (store: Store, teamId: string) =>
  isCutOff(store, teamId) ? [] : store.find(trackingRecords, { teamId });

/** Kinds of activity that the system files notes under. */
const NOTE_ACTIONS = ['Interview', 'Screening Call', 'Client Meeting', 'Reference Check'];

export const activityTypesOf = (store: Store, teamId: string): string[] =>
  isConnected(findConnection(store, teamId, TRACKING_SYSTEM)) ? NOTE_ACTIONS : [];

/** Id of a record as meetings store it; it begins with the system's key. */
export function contactIdOf({ type, number }: Pick<TrackingRecord, 'type' | 'number'>): string {
  return `${TRACKING_SYSTEM}-${type}-${number}`;
}

/**
 * Stored form of a record's id, from any form: "17" with its type, "candidate-17", or the stored one itself.
 */
export function storedContactId(given: string, type?: string | null): string {
  if (given.startsWith(`${TRACKING_SYSTEM}-`)) return given;
  return type ? `${TRACKING_SYSTEM}-${type}-${given}` : `${TRACKING_SYSTEM}-${given}`;
}

export function findTrackingRecord(store: Store, teamId: string, contactId: string) {
  return trackingRecordsOf(store, teamId).find((record) => contactIdOf(record) === contactId);
}

/** The record, or a refusal that says why there is none. */
export function requireTrackingRecord(store: Store, teamId: string, contactId: string) {
  const record = findTrackingRecord(store, teamId, contactId);
  if (record) return record;
  if (isCutOff(store, teamId)) throw new Refusal(409, 'tracking_system_disconnected');
  throw new Refusal(404, 'contact_not_found');
}

/** Record of the first person with one of these addresses or phone numbers. */
export const findRecordOfPerson = (store: Store, teamId: string, contacts: string[]) =>
  trackingRecordsOf(store, teamId).find(
    ({ type, emails, phoneNumbers }) =>
      type !== 'job' && [...emails, ...phoneNumbers].some((contact) => contacts.includes(contact)),
  );

/** Record in the form that the interface's searches and look-ups receive. */
export function toContact(record: TrackingRecord) {
  const { name, type, emails, phoneNumbers } = record;
  return { id: contactIdOf(record), name, type, emails, phoneNumbers, source: TRACKING_SYSTEM };
}

function byName(hint: string) {
  const wanted = hint.trim().toLowerCase();
  return ({ name, emails, phoneNumbers }: TrackingRecord) =>
    [name, ...emails, ...phoneNumbers].some((text) => text.toLowerCase().includes(wanted));
}

export function searchTrackingRecords(store: Store, teamId: string, types: string[], hint: string) {
  return trackingRecordsOf(store, teamId)
    .filter((record) => types.includes(record.type))
    .filter(byName(hint));
}

/** Record that something is linked to. It stays known when the system is disconnected. */
export const findLinkedRecord = (store: Store, teamId: string, contactId: string) =>
  store.find(trackingRecords, { teamId }).find((record) => contactIdOf(record) === contactId);

/** Linked record for a meeting's details; undefined when the system no longer has it. */
export function linkedContact(store: Store, teamId: string, contactId: string): LinkedContact | undefined {
  const record = findLinkedRecord(store, teamId, contactId);
  if (!record) return undefined;
  return {
    id: contactId,
    name: record.name,
    link: `https://tracking.example/${record.type}/${record.number}`,
    source: TRACKING_SYSTEM,
  };
}

/** Further records that notes in this system can be linked to, each with the current choice. */
export function noteLinksFor(
  store: Store,
  teamId: string,
  chosen: { id: string; value?: string | null }[] = [],
): NoteLink[] {
  const chosenFor = (id: string) => chosen.find((link) => link.id === id)?.value ?? null;
  const job = chosenFor('jobOrder');
  const action = chosenFor('noteAction');
  return [
    {
      id: 'jobOrder',
      label: 'Job Order',
      value: job,
      displayValue: job && (findLinkedRecord(store, teamId, job)?.name ?? null),
    },
    {
      id: 'noteAction',
      label: 'Note Action',
      value: action,
      displayValue: action,
      options: NOTE_ACTIONS.map((name) => ({ value: name, label: name })),
    },
  ];
}
