import { fillTrackingSystem } from './integrations/fill-tracking-system.ts';
import type { Values } from './integrations/record-changes.ts';
import { recordChanges, recordValues } from './integrations/record-fields.ts';
import { connections } from './integrations/team-integrations.ts';
import { trackingRecords } from './integrations/tracking-system.ts';
import { meetingTypes } from './meeting-types/meeting-types.ts';
import { deletions } from './meetings/deletions.ts';
import { dueTexts } from './meetings/due-texts.ts';
import { meetingContents } from './meetings/meetings.ts';
import { latestPushes, pushedNotes } from './meetings/notes-push.ts';
import { setPersonsMet } from './meetings/persons-met.ts';
import { settleFields } from './meetings/written-fields.ts';
import { fieldLists } from './people/person-fields.ts';
import { type HeardValue, persons, type StoredPerson } from './people/persons.ts';
import { untoldMeetings } from './processing/announce-meeting.ts';
import { unheardMeetings } from './processing/unheard.ts';
import { discardedRecordings, recordings } from './recordings/recordings.ts';
import { sentSounds } from './recordings/sent-sound.ts';
import { daysPassed } from './server/days-passed.ts';
import { meetingList, meetings, memberships, teams } from './server/records.ts';
import { type Condition, field, kind, type Store } from './server/store.ts';
import { supplyRoles } from './teams/supply-roles.ts';
import { deliveries, webhookEvents } from './webhooks/webhooks.ts';

// The migrations of the database: what brings the records of earlier versions up to date, once, at the service's start.
// `server/former-files.ts` is the one for files.
//
// A migration keeps the rules and texts of its time itself, so that changes elsewhere never change what it does.

const ALL = { orderBy: 'id', limit: -1 };

/** Beginning of the notice that stood in a transcript's place when Noterra heard nothing by itself. */
const NO_TRANSCRIPT =
  'This recording has no transcript: the service on this computer does not recognise speech.';

/** Has the recordings heard that were made when Noterra heard nothing by itself. */
function renewTranscripts(store: Store): void {
  for (const { $id } of store.find(recordings)) {
    const [line] = store.get(meetingContents, $id)?.speechData ?? [];
    if (!line?.text.startsWith(NO_TRANSCRIPT)) continue;
    store.update(meetingContents, $id, { speechData: [{ ...line, isNotice: true }] });
    store.save(unheardMeetings, $id, {});
  }
  // Transcripts for which a server was awaited.
  for (const { $id, notBefore } of store.find(dueTexts, { from: 'transcrpt' })) {
    if (notBefore === Number.MAX_SAFE_INTEGER) store.update(dueTexts, $id, { notBefore: 0 });
  }
}

/** Finds the persons with whom meetings were held. There were none at first. */
function findPersonsMet(store: Store): void {
  const without = store.findPage(meetingList, [['personIds IS NULL']], ALL);
  for (const { $id } of without) store.update(meetings, $id, { personIds: [] });
  for (const { $id } of without) setPersonsMet(store, $id);
}

/** Tells pushes of notes with what later notes are compared. At first they held the notes alone. */
function renewPushes(store: Store): void {
  // Read one by one, since they hold transcripts.
  const inOrder = `SELECT id FROM records WHERE kind = ? ORDER BY ${field('"$createdAt"')}, place`;
  for (const { id: pushId } of store.query<{ id: string }>(inOrder, pushedNotes.name)) {
    const { meetingId, contactId, ...push } = store.get(pushedNotes, pushId)!;
    store.save(latestPushes, `${meetingId} ${contactId}`, { pushId });
    if (push.meetingTypeId !== undefined) continue;
    // As it stands now, so that nothing is sent again.
    const { meetingTypeId = null } = store.get(meetings, meetingId) ?? {};
    const destination = store.get(meetingTypes, meetingTypeId ?? '')?.noteDestination || null;
    const links = (store.get(meetingContents, meetingId)?.noteLinks ?? []).flatMap(
      ({ label, displayValue: name }) => (name ? [{ label, name }] : []),
    );
    store.update(pushedNotes, pushId, { links: push.links ?? links, meetingTypeId, destination });
  }
}

/** Tells webhooks' events and deliveries their meeting, with which they go. */
function renewEvents(store: Store): void {
  // Read one by one, since they hold transcripts.
  const ids = store.query<{ id: string }>('SELECT id FROM records WHERE kind = ?', webhookEvents.name);
  for (const { id } of ids) {
    store.update(webhookEvents, id, ({ payload }) => ({ meetingId: payload.meeting.id }));
  }
  for (const { $id, eventId } of store.find(deliveries)) {
    store.update(deliveries, $id, { meetingId: store.get(webhookEvents, eventId)?.meetingId });
  }
}

/** Person of any version. Those of the first heard values stood among the others, with a copy beside them. */
type AnyPerson = Omit<StoredPerson, 'heard'> & {
  heard?: HeardValue[];
  heardValues?: Record<string, string>;
};

/** Parts the values of a person that were heard from those that a member has entered. */
function partValues({ heardValues = {}, ...person }: AnyPerson): StoredPerson {
  if (person.heard) return { ...person, heard: person.heard };
  const isHeard = ([key, value]: [string, string]) => value !== '' && value === heardValues[key];
  const { heard = [], entered = [] } = Object.groupBy(Object.entries(person.values), (entry) =>
    isHeard(entry) ? 'heard' : 'entered',
  );
  return {
    ...person,
    values: Object.fromEntries(entered),
    heard: heard.map(([key, value]) => ({ key, value })),
  };
}

/** Text of a meeting's notes, without the transcript beside them, which takes long to read. */
function readNotes(store: Store, meetingId: string): string {
  const [found] = store.query<{ notes: string | null }>(
    "SELECT json_extract(ifnull(long, data), '$.meetingNotes') AS notes FROM records WHERE kind = ? AND id = ?",
    ...[meetingContents.name, meetingId],
  );
  const notes: { combinedNote?: string | null }[] = JSON.parse(found?.notes ?? '[]');
  return notes.map(({ combinedNote }) => (combinedNote ?? '').replace(/<[^<>]*>|\s+/g, ' ')).join(' ');
}

/**
 * Tells values that were heard of persons the meetings whose notes name them, as in "Current employer: Halden". Where none
 * does, they stay with the person. For a while, they were given to the last meeting with the person, even to a call that
 * nobody took.
 */
function renewHeardValues(store: Store): void {
  const isHeardOf: Condition = [`${field('heard')} IS NULL OR json_array_length(${field('heard')}) > 0`];
  const known = store.findPage(persons, [isHeardOf], ALL);
  if (known.length === 0) return;
  const isShownAlone: Condition = ['json_array_length(personIds) = 1 AND deletionId IS NULL AND NOT private'];
  const held = Object.groupBy(
    store.findPage(meetingList, [isShownAlone], { ...ALL, orderBy: 'startTime' }),
    ({ personIds }) => personIds[0]!,
  );
  for (const before of known) {
    const person = partValues(before);
    const fields = store.get(fieldLists, person.teamId)?.fields ?? [];
    const meetingsHeld = person.heard.length === 0 ? [] : (held[person.$id] ?? []);
    const notes = meetingsHeld.map(({ $id }) => ({ $id, text: readNotes(store, $id).toLowerCase() }));
    const heard = person.heard.flatMap((one): HeardValue[] => {
      const { key, value, meetingId } = one;
      const label = fields.find((field) => field.key === key)?.label;
      const isListed = (id: string) =>
        person.heard.some((other) => other.key === key && other.meetingId === id);
      const tellers = notes
        .filter(({ $id, text }) => text.includes(`${label}: ${value}`.toLowerCase()) && !isListed($id))
        .map(({ $id }) => ({ key, value, meetingId: $id }));
      if (meetingId && readNotes(store, meetingId).trim()) return [...tellers, one];
      return tellers.length > 0 ? tellers : [{ key, value }];
    });
    // Made anew, since a change would bring them to the top of lists.
    store.remove(persons, person.$id);
    store.insert(persons, { ...person, heard });
  }
}

/** Names of meetings and attachments could once hold line breaks, and signs that turn the direction of letters. */
function renewNames(store: Store): void {
  const signs = '*[\u0001-\u001f\u007f-\u009f\u2028-\u202e\u2066-\u2069]*';
  const [name, attached] = [field('description'), field('documents')];
  // Within a list, JSON writes control characters with a backslash.
  const isTurned: Condition = [
    `${name} GLOB ? OR ${attached} GLOB ? OR instr(${attached}, '\\') > 0`,
    signs,
    signs,
  ];
  const toOneLine = (text: string) =>
    text
      .replace(/[\u202a-\u202e\u2066-\u2069]|\p{Cs}/gu, '')
      .replace(/[\p{Cc}\p{Zl}\p{Zp}]+/gu, ' ')
      .trim();
  for (const { $id } of store.findPage(meetings, [isTurned], ALL)) {
    store.update(meetings, $id, ({ description, documents }) => ({
      description: toOneLine(description),
      documents: documents.map((one) => ({ ...one, filename: toOneLine(one.filename) })),
    }));
  }
}

/** Has a meeting erased when as many days have passed as deleted ones can be restored. */
const eraseLater = (store: Store, meetingId: string) =>
  store.save(deletions, meetingId, { day: daysPassed(store), isErased: false });

/** Has meetings erased that were deleted, or left behind by their owners, when nothing was erased yet. */
function renewDeletions(store: Store): void {
  // Until now they could be restored for ever.
  for (const { $id } of store.findPage(meetingList, [['deletionId IS NOT NULL']], ALL))
    eraseLater(store, $id);
  for (const { $id, teamId, accountId } of store.findPage(
    meetingList,
    [['private AND deletionId IS NULL']],
    ALL,
  )) {
    if (!store.first(memberships, { teamId, accountId })) eraseLater(store, $id);
  }
}

/** Has deletions counted by the days that pass instead of the clock. */
function renewDays(store: Store): void {
  const isOlder: Condition = [`${field('day')} IS NULL AND ${field('isErased')} IS NOT TRUE`];
  for (const { $id } of store.findPage(deletions, [isOlder], ALL)) eraseLater(store, $id);
}

/** Has the recordings looked at whose sound was stored twice for good. */
function renewDoubled(store: Store): void {
  const now = new Date().toISOString();
  // At once, since 100,000 would take 20 seconds one by one.
  store.query(
    `INSERT INTO records (kind, id, data, place)
     SELECT ?, id, json_object('$id', id, '$createdAt', ?, '$updatedAt', ?, 'day', ?),
       (SELECT max(place) FROM records) + row_number() OVER (ORDER BY place)
     FROM records WHERE kind = ? AND (${field('appended')} > 0 OR ${field('uploaded')} > 0)`,
    ...[sentSounds.name, now, now, daysPassed(store), recordings.name],
  );
}

/** Tells how long the recordings were that were discarded. */
function renewDiscarded(store: Store): void {
  for (const { $id } of store.findPage(discardedRecordings, [[`${field('seconds')} IS NULL`]], ALL)) {
    store.update(discardedRecordings, $id, { seconds: store.get(meetings, $id)?.duration ?? 0 });
  }
}

/** There was one tracking system at first, which its records didn't name. */
function nameFirstSystem(store: Store): void {
  for (const { $id } of store.findPage(trackingRecords, [[`${field('system')} IS NULL`]], ALL)) {
    store.update(trackingRecords, $id, { system: 'bullhorn' });
  }
}

/** Tracking systems that a team connected once had no records. */
function fillConnected(store: Store): void {
  for (const { teamId, key, status = 'connected' } of store.find(connections)) {
    if (key && status === 'connected') fillTrackingSystem(store, teamId, key);
  }
}

/** The bots of meetings once stood among the systems that a team has connected. */
function removeBots(store: Store): void {
  for (const { $id } of store.findPage(connections, [[`${field('key')} IS NULL`]], ALL)) {
    store.remove(connections, $id);
  }
}

/** Personal types, drafts and archived types could once be the default, which gave colleagues empty meetings. */
function renewDefaults(store: Store): void {
  for (const { $id, scope, status, disabled } of store.find(meetingTypes, { default: true })) {
    const isForAll = scope === 'team' && status === 'published' && !disabled;
    if (!isForAll) store.update(meetingTypes, $id, { default: false });
  }
}

/** First line of what was made of a sample talk. */
const FROM_SAMPLE = '<p>From a sample talk, which stays in Noterra:</p>';

/** Sample talks once told only where they begin in a recording. */
function renewSampleTalks(store: Store): void {
  const isOlder: Condition = [`${field('talkStart')} IS NOT NULL`];
  for (const { $id, ...recording } of store.findPage(recordings, [isOlder], ALL)) {
    const { talkStart } = recording as { talkStart?: number };
    store.update(recordings, $id, { isSample: talkStart === 0, talkStart: undefined } as {
      isSample: boolean;
    });
    store.update(meetings, $id, { hasSampleTalk: true });
    // Nor did notes and documents tell which of them were made of one.
    store.update(meetingContents, $id, ({ meetingNotes, documents }) => ({
      meetingNotes: (meetingNotes ?? []).map((note) => ({
        ...note,
        combinedNote: note.combinedNote && FROM_SAMPLE + note.combinedNote,
      })),
      documents: documents.map((document) =>
        document.type === 'predefined' ? { ...document, text: FROM_SAMPLE + document.text } : document,
      ),
    }));
  }
}

/** Nobody was told of meetings whose notes somebody had to check, because a talk held a wish not to write something down. */
function renewUnchecked(store: Store): void {
  const ofUnchecked = "kind IN ('unchecked-meetings', 'checked-meetings')";
  store.query(`UPDATE OR REPLACE records SET kind = ? WHERE ${ofUnchecked}`, untoldMeetings.name);
  store.query('DELETE FROM records WHERE kind = ?', 'read-talks');
}

/**
 * What meetings told stood beside the values of a record, and now stands with the changes by which it came there. Those that were
 * taken back are looked at again, since later ones kept some of them.
 */
function renewFieldChanges(store: Store): void {
  for (const { $id, teamId, contactId, meetingId = '', values } of store.find(recordChanges)) {
    const record = store.first(recordValues, { teamId, contactId }) as { decided?: Record<string, Values> };
    const decided = record?.decided?.[meetingId];
    const told = decided && Object.fromEntries(Object.entries(decided).filter(([id]) => id in values));
    store.update(recordChanges, $id, { told, isTakenBack: undefined } as { told?: Values });
  }
  store.query("UPDATE records SET data = json_remove(data, '$.decided') WHERE kind = ?", recordValues.name);
}

/** Records kept what private and deleted meetings had brought to their fields. */
function settleAllFields(store: Store): void {
  for (const meetingId of new Set(store.find(recordChanges).map((change) => change.meetingId ?? ''))) {
    const meeting = store.get(meetings, meetingId);
    if (meeting) settleFields(store, meeting);
  }
}

/** All migrations, in their order. A new one is added at the end, and the names stay: data folders remember them. */
const migrations: { name: string; run: (store: Store) => void }[] = [
  { name: 'transcripts', run: renewTranscripts },
  { name: 'pushes', run: renewPushes },
  { name: 'names', run: renewNames },
  { name: 'events', run: renewEvents },
  { name: 'heard-values', run: renewHeardValues },
  { name: 'deletions', run: renewDeletions },
  { name: 'days', run: renewDays },
  { name: 'doubled-sounds', run: renewDoubled },
  // What was sent of a meeting could once be made again from a difference.
  {
    name: 'dropped-sounds',
    run: (store) => store.query('DELETE FROM records WHERE kind = ?', 'dropped-sounds'),
  },
  { name: 'discarded', run: renewDiscarded },
  { name: 'first-system', run: nameFirstSystem },
  { name: 'bots', run: removeBots },
  { name: 'defaults', run: renewDefaults },
  { name: 'sample-talks', run: renewSampleTalks },
  { name: 'unchecked', run: renewUnchecked },
  { name: 'field-changes', run: renewFieldChanges },
];

/**
 * What earlier versions didn't do yet, and is done as it would be today. This comes last, when all records are as today's code
 * knows them.
 */
const madeUpFor: typeof migrations = [
  { name: 'persons-met', run: findPersonsMet },
  { name: 'connected-systems', run: fillConnected },
  { name: 'settled-fields', run: settleAllFields },
];

/** Migrations that a data folder has behind it, by their names. */
const renewals = kind<object>('renewals');

/**
 * Does the migrations that the data hasn't behind it yet, and brings the predefined roles of all teams up to date; called at
 * each start, before anything reads them. In a new data folder, nothing is found.
 */
export function renewOlderData(store: Store): void {
  for (const { name, run } of [...migrations, ...madeUpFor]) {
    if (store.get(renewals, name)) continue;
    store.transaction(() => {
      run(store);
      store.save(renewals, name, {});
    });
  }
  for (const { $id } of store.find(teams)) supplyRoles(store, $id);
}
