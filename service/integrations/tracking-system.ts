import { findPart, keysOf } from '../../src/integrations/integration-catalog.ts';
import type { LinkedContact, NoteLink } from '../../src/meetings/meeting-details.ts';
import { containsNumber, containsText } from '../../src/ui/text.ts';
import { ownAddress } from '../server/own-pages.ts';
import { Refusal } from '../server/refusal.ts';
import type { Service } from '../server/routing.ts';
import { type Condition, field, isOneOf, type Kind, kind, type Store, type Stored } from '../server/store.ts';
import { connectionList, isConnected } from './team-integrations.ts';

/** Key of the system that is meant where a team has connected none. */
const USUAL_SYSTEM = 'bullhorn';

export interface TrackingRecord {
  teamId: string;
  /** Integration key of the system that holds the record. */
  system: string;
  /** Number within the record's own kind, as the outside system counts. */
  number: string;
  type: 'candidate' | 'contact' | 'job';
  name: string;
  emails: string[];
  phoneNumbers: string[];
}

export const trackingRecords = kind<TrackingRecord>('tracking-records');

function trackingConnections(store: Store, teamId: string) {
  const isTracking: Condition = [isOneOf('key'), JSON.stringify(keysOf('tracking'))];
  return store.findPage(connectionList, [['teamId = ?', teamId], isTracking], {
    orderBy: 'place',
    limit: -1,
  });
}

/** Whether the team has disconnected this system, or it lets Noterra in no more. */
export function isCutOff(store: Store, teamId: string, system: string): boolean {
  const connection = trackingConnections(store, teamId).find(({ key }) => key === system);
  return connection !== undefined && !isConnected(connection);
}

/** Result of a meeting, such as its notes, that waits until a tracking system is connected again. */
interface Waiting {
  teamId: string;
  system: string;
}

/** Most results that are sent at once, since requests wait meanwhile. */
const MOST_SENT = 10;

/**
 * Finds the next results that can be sent: their tracking system is connected again, and the condition holds. Looks at
 * one system after the other, since thousands may wait for one that never comes back.
 */
export function findSendable<Result extends Waiting>(
  store: Store,
  kind: Kind<Result>,
  condition: Condition = ['TRUE'],
): (Result & Stored)[] {
  const [teamId, system] = [field('teamId'), field('system')];
  const places = store.query<Waiting>(
    `SELECT DISTINCT ${teamId} AS teamId, ${system} AS system FROM records WHERE kind = ?`,
    kind.name,
  );
  for (const place of places) {
    if (isCutOff(store, place.teamId, place.system)) continue;
    const isOfPlace: Condition = [`${teamId} = ? AND ${system} = ?`, place.teamId, place.system];
    const found = store.findPage(kind, [isOfPlace, condition], { orderBy: 'place', limit: MOST_SENT });
    if (found.length > 0) return found;
  }
  return [];
}

/** Records that the team can find: those of a disconnected system are left out. */
export function trackingRecordsOf(store: Store, teamId: string) {
  const cutOff = trackingConnections(store, teamId).filter((connection) => !isConnected(connection));
  return store
    .find(trackingRecords, { teamId })
    .filter((record) => !cutOff.some(({ key }) => key === record.system));
}

/** Kinds of activity that the system files notes under. */
const NOTE_ACTIONS = ['Interview', 'Screening Call', 'Client Meeting', 'Reference Check'];

export const activityTypesOf = (store: Store, teamId: string): string[] =>
  trackingConnections(store, teamId).some(isConnected) ? NOTE_ACTIONS : [];

/** Id of a record as meetings store it; it begins with the system's key. */
export function contactIdOf(record: Pick<TrackingRecord, 'system' | 'type' | 'number'>): string {
  return `${record.system}-${record.type}-${record.number}`;
}

/** Integration key of the system in a record's id. */
export const systemIn = (contactId: string): string => contactId.split('-')[0]!;

/**
 * Stored form of a record's id, from any form: "17" with its type, "candidate-17", or the stored one itself.
 * The shorter ones mean the system that the team has connected, or had until it was cut off.
 */
export function storedContactId(store: Store, teamId: string, given: string, type?: string | null): string {
  if (findPart(systemIn(given))) return given;
  const known = trackingConnections(store, teamId);
  const lockedOut = known.find(({ status }) => status === 'error');
  const system = (known.find(isConnected) ?? lockedOut ?? known.at(-1))?.key ?? USUAL_SYSTEM;
  return [system, ...(type ? [type] : []), given].join('-');
}

export function findTrackingRecord(store: Store, teamId: string, contactId: string) {
  return trackingRecordsOf(store, teamId).find((record) => contactIdOf(record) === contactId);
}

/** The record, or a refusal that says why there is none. */
export function requireTrackingRecord(store: Store, teamId: string, contactId: string) {
  const record = findTrackingRecord(store, teamId, contactId);
  if (record) return record;
  if (isCutOff(store, teamId, systemIn(contactId))) throw new Refusal(409, 'tracking_system_disconnected');
  throw new Refusal(404, 'contact_not_found');
}

/**
 * Record of the person with one of these addresses or phone numbers. Undefined where they lead to several persons, such as a
 * candidate and the client who interviews them, or a couple with one telephone: what was said is sent to the record.
 */
export function findRecordOfPerson(
  store: Store,
  teamId: string,
  contacts: string[],
): (TrackingRecord & Stored) | undefined {
  const wanted = new Set(contacts.map((contact) => contact.toLowerCase()));
  const [record, ...others] = trackingRecordsOf(store, teamId).filter(
    ({ type, emails, phoneNumbers }) =>
      type !== 'job' && [...emails, ...phoneNumbers].some((contact) => wanted.has(contact.toLowerCase())),
  );
  // The same person may have several records, each with another company in brackets.
  const nameOf = ({ name }: TrackingRecord) => name.replace(/ \(.*/, '').toLowerCase();
  return record && others.every((other) => nameOf(other) === nameOf(record)) ? record : undefined;
}

/** Record in the form that the interface's searches and look-ups receive. */
export function toContact(record: TrackingRecord) {
  const { name, type, emails, phoneNumbers } = record;
  return { id: contactIdOf(record), name, type, emails, phoneNumbers, source: record.system };
}

function byName(hint: string) {
  const wanted = hint.trim();
  return ({ name, emails, phoneNumbers }: TrackingRecord) =>
    [name, ...emails].some((text) => containsText(text, wanted)) ||
    phoneNumbers.some((number) => containsNumber(number, wanted));
}

/**
 * Records that match, of all systems or of one. Where none of these lets Noterra in any more, nobody is told that there
 * are no records.
 */
export function searchTrackingRecords(
  store: Store,
  teamId: string,
  { types, hint, system }: { types: string[]; hint: string; system?: string },
) {
  const found = trackingRecordsOf(store, teamId)
    .filter((record) => types.includes(record.type) && (!system || record.system === system))
    .filter(byName(hint));
  const searched = trackingConnections(store, teamId).filter(({ key }) => !system || key === system);
  const isLockedOut = searched.some(({ status }) => status === 'error') && !searched.some(isConnected);
  if (found.length === 0 && isLockedOut) throw new Refusal(409, 'tracking_system_disconnected');
  return found;
}

/** Record that something is linked to. It stays known when the system is disconnected. */
export const findLinkedRecord = (store: Store, teamId: string, contactId: string) =>
  store.find(trackingRecords, { teamId }).find((record) => contactIdOf(record) === contactId);

/** Linked record for a meeting's details; undefined when the system no longer has it. */
export function linkedContact(
  { store, settings }: Pick<Service, 'store' | 'settings'>,
  { teamId, contactId }: { teamId: string; contactId: string },
): LinkedContact | undefined {
  const record = findLinkedRecord(store, teamId, contactId);
  return (
    record && {
      id: contactId,
      name: record.name,
      // A page of the local service stands for that of the system.
      link: ownAddress(settings, `/tracking-records/${record.$id}`),
      source: record.system,
    }
  );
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
