import { canBeDefault } from '../src/meeting-types/type-rules.ts';
import type { MeetingNote } from '../src/meetings/meeting-details.ts';
import { hasText, toOneLine } from '../src/ui/text.ts';
import { fillTrackingSystem } from './integrations/fill-tracking-system.ts';
import { connections } from './integrations/team-integrations.ts';
import { trackingRecords } from './integrations/tracking-system.ts';
import { meetingTypes } from './meeting-types/meeting-types.ts';
import { deletions, eraseLater, isUnneeded, leavePrivateMeetings } from './meetings/deletions.ts';
import { dueTexts } from './meetings/due-texts.ts';
import { meetingContents, meetingList, meetings } from './meetings/meetings.ts';
import { comparePushed, latestPushes, placeOf, pushedNotes } from './meetings/notes-push.ts';
import { setPersonsMet } from './meetings/persons-met.ts';
import { type HeardValue, persons, type StoredPerson } from './people/persons.ts';
import { namedIn } from './processing/fill-person-fields.ts';
import { unheardMeetings } from './processing/unheard.ts';
import { discardedRecordings, recordings } from './recordings/recordings.ts';
import { sentSounds } from './recordings/sent-sound.ts';
import { daysPassed } from './server/days-passed.ts';
import { type Condition, field, kind, type Store } from './server/store.ts';
import { deliveries, webhookEvents } from './webhooks/webhooks.ts';
import { FROM_SAMPLE, ownText } from './writing/reading/kept-parts.ts';

/** Renewals that read so many records that they are done only once; the id is the renewal's name. */
const renewals = kind<object>('renewals');

/** Beginning of the notice that stood in a transcript's place when Noterra heard nothing by itself. */
const NO_TRANSCRIPT =
  'This recording has no transcript: the service on this computer does not recognise speech.';

/** Has the recordings heard that were made when Noterra heard nothing by itself. */
function renewTranscripts(store: Store): void {
  if (store.get(renewals, 'transcripts')) return;
  store.save(renewals, 'transcripts', {});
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

/** Tells meetings with which persons they were held. */
function renewPersonsMet(store: Store): void {
  if (store.get(renewals, 'persons-met')) return;
  store.save(renewals, 'persons-met', {});
  const without = store.findPage(meetingList, [['personIds IS NULL']], { orderBy: 'id', limit: -1 });
  for (const { $id } of without) store.update(meetings, $id, { personIds: [] });
  for (const { $id } of without) setPersonsMet(store, $id);
}

/** Tells pushes of notes with what later notes are compared. At first they held the notes alone. */
function renewPushes(store: Store): void {
  if (store.get(renewals, 'pushes')) return;
  store.save(renewals, 'pushes', {});
  // Read one by one, since they hold transcripts.
  const inOrder = `SELECT id FROM records WHERE kind = ? ORDER BY ${field('"$createdAt"')}, place`;
  for (const { id: pushId } of store.query<{ id: string }>(inOrder, pushedNotes.name)) {
    const { meetingId, contactId, ...push } = store.get(pushedNotes, pushId)!;
    store.save(latestPushes, placeOf(meetingId, contactId), { pushId });
    if (push.meetingTypeId !== undefined) continue;
    // As it stands now, so that nothing is sent again.
    const meeting = store.get(meetings, meetingId);
    const { links, destination } = meeting ? comparePushed(store, meeting) : { links: [], destination: null };
    const meetingTypeId = meeting?.meetingTypeId ?? null;
    store.update(pushedNotes, pushId, { links: push.links ?? links, meetingTypeId, destination });
  }
}

/** Tells webhooks' events and deliveries their meeting, with which they go. */
function renewEvents(store: Store): void {
  if (store.get(renewals, 'events')) return;
  store.save(renewals, 'events', {});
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

/** Notes of a meeting, without the transcript beside them, which takes long to read. */
function readNotes(store: Store, meetingId: string): MeetingNote[] {
  const [found] = store.query<{ notes: string | null }>(
    "SELECT json_extract(ifnull(long, data), '$.meetingNotes') AS notes FROM records WHERE kind = ? AND id = ?",
    ...[meetingContents.name, meetingId],
  );
  return JSON.parse(found?.notes ?? '[]');
}

/** Whether a meeting has notes, from which values can have been heard. */
const hasNotes = (store: Store, meetingId: string): boolean =>
  readNotes(store, meetingId).some((note) => hasText(ownText(note)));

/**
 * Tells values that were heard of persons the meetings whose notes name them. Where none does, they stay with the person.
 * For a while, they were given to the last meeting with the person, even to a call that nobody took.
 */
function renewHeardValues(store: Store): void {
  if (store.get(renewals, 'heard-values')) return;
  store.save(renewals, 'heard-values', {});
  const all = { orderBy: 'id', limit: -1 };
  const isHeardOf: Condition = [`${field('heard')} IS NULL OR json_array_length(${field('heard')}) > 0`];
  const known = store.findPage(persons, [isHeardOf], all);
  if (known.length === 0) return;
  const isShownAlone: Condition = ['json_array_length(personIds) = 1 AND deletionId IS NULL AND NOT private'];
  const held = Object.groupBy(
    store.findPage(meetingList, [isShownAlone], { ...all, orderBy: 'startTime' }),
    ({ personIds }) => personIds[0]!,
  );
  for (const before of known) {
    const person = partValues(before);
    const told =
      person.heard.length === 0
        ? []
        : (held[person.$id] ?? []).flatMap((meeting) =>
            namedIn(store, meeting, readNotes(store, meeting.$id)).map(
              (value): HeardValue => ({ ...value, meetingId: meeting.$id }),
            ),
          );
    const isListed = (one: HeardValue) =>
      person.heard.some(({ key, meetingId }) => key === one.key && meetingId === one.meetingId);
    const heard = person.heard.flatMap((one) => {
      const { key, value, meetingId } = one;
      const tellers = told.filter((other) => other.key === key && other.value === value && !isListed(other));
      if (meetingId && hasNotes(store, meetingId)) return [...tellers, one];
      return tellers.length > 0 ? tellers : [{ key, value }];
    });
    // Made anew, since a change would bring them to the top of lists.
    store.remove(persons, person.$id);
    store.insert(persons, { ...person, heard });
  }
}

/** Names of meetings and attachments could once hold line breaks, and signs that turn the direction of letters. */
function renewNames(store: Store): void {
  if (store.get(renewals, 'names')) return;
  store.save(renewals, 'names', {});
  const signs = '*[\u0001-\u001f\u007f-\u009f\u2028-\u202e\u2066-\u2069]*';
  const [name, attached] = [field('description'), field('documents')];
  // Within a list, JSON writes control characters with a backslash.
  const isTurned: Condition = [
    `${name} GLOB ? OR ${attached} GLOB ? OR instr(${attached}, '\\') > 0`,
    signs,
    signs,
  ];
  for (const { $id } of store.findPage(meetings, [isTurned], { orderBy: 'id', limit: -1 })) {
    store.update(meetings, $id, ({ description, documents }) => ({
      description: toOneLine(description),
      documents: documents.map((one) => ({ ...one, filename: toOneLine(one.filename) })),
    }));
  }
}

/** Has meetings erased that were deleted, or left behind by their owners, when nothing was erased yet. */
function renewDeletions(store: Store): void {
  if (store.get(renewals, 'deletions')) return;
  store.save(renewals, 'deletions', {});
  const all = { orderBy: 'id', limit: -1 };
  // Until now they could be restored for ever.
  for (const { $id } of store.findPage(meetingList, [['deletionId IS NOT NULL']], all))
    eraseLater(store, $id);
  for (const meeting of store.findPage(meetingList, [['private AND deletionId IS NULL']], all)) {
    if (isUnneeded(store, meeting)) leavePrivateMeetings(store, meeting);
  }
}

/** Has deletions counted by the days that pass instead of the clock. */
function renewDays(store: Store): void {
  const isOlder: Condition = [`${field('day')} IS NULL AND ${field('isErased')} IS NOT TRUE`];
  for (const { $id } of store.findPage(deletions, [isOlder], { orderBy: 'id', limit: -1 }))
    eraseLater(store, $id);
}

/** Has the recordings looked at whose sound was stored twice for good. */
function renewDoubled(store: Store): void {
  if (store.get(renewals, sentSounds.name)) return;
  const { $createdAt: now } = store.save(renewals, sentSounds.name, {});
  // At once, since 100,000 would take 20 seconds one by one.
  store.query(
    `INSERT INTO records (kind, id, data, place)
     SELECT ?, id, json_object('$id', id, '$createdAt', ?, '$updatedAt', ?, 'day', ?),
       (SELECT max(place) FROM records) + row_number() OVER (ORDER BY place)
     FROM records WHERE kind = ? AND (${field('appended')} > 0 OR ${field('uploaded')} > 0)`,
    ...[sentSounds.name, now, now, daysPassed(store), recordings.name],
  );
}

/** Gives the records of earlier versions what they lack today; called at each start, before anything reads them. */
export function renewOlderData(store: Store): void {
  store.transaction(() => {
    renewTranscripts(store);
    const all = { orderBy: 'id', limit: -1 };
    renewPersonsMet(store);
    renewPushes(store);
    renewNames(store);
    renewEvents(store);
    renewHeardValues(store);
    renewDeletions(store);
    renewDays(store);
    renewDoubled(store);
    // What was sent of a meeting could once be made again from a difference.
    store.query('DELETE FROM records WHERE kind = ?', 'dropped-sounds');
    for (const { $id } of store.findPage(discardedRecordings, [[`${field('seconds')} IS NULL`]], all)) {
      store.update(discardedRecordings, $id, { seconds: store.get(meetings, $id)?.duration ?? 0 });
    }
    // There was one tracking system at first, which its records didn't name.
    for (const { $id } of store.findPage(trackingRecords, [[`${field('system')} IS NULL`]], all)) {
      store.update(trackingRecords, $id, { system: 'bullhorn' });
    }
    // Tracking systems that a team connected once had no records.
    for (const { teamId, key, status = 'connected' } of store.find(connections)) {
      if (key && status === 'connected') fillTrackingSystem(store, teamId, key);
    }
    // The bots of meetings once stood among the systems that a team has connected.
    for (const { $id } of store.findPage(connections, [[`${field('key')} IS NULL`]], all)) {
      store.remove(connections, $id);
    }
    // Personal types, drafts and archived types could once be the default, which gave colleagues empty meetings.
    for (const type of store.find(meetingTypes, { default: true })) {
      if (!canBeDefault(type)) store.update(meetingTypes, type.$id, { default: false });
    }
    // Sample talks once told only where they begin in a recording.
    for (const { $id, ...recording } of store.findPage(
      recordings,
      [[`${field('talkStart')} IS NOT NULL`]],
      all,
    )) {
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
  });
}
