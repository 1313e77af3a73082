import { isDeepStrictEqual } from 'node:util';
import type { FieldValue, RecordField } from '../../src/fields/fields.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import {
  type Change,
  isHeld,
  startOf,
  sumUp,
  sumWithout,
  type Values,
} from '../integrations/record-changes.ts';
import { RECORD_FIELDS, recordChanges, recordValues } from '../integrations/record-fields.ts';
import { findLinkedRecord } from '../integrations/tracking-system.ts';
import type { Store, Stored } from '../server/store.ts';
import { isOutOfReach } from './out-of-reach.ts';

interface Place {
  teamId: string;
  contactId: string;
}

/** Values of the fields that these changes have to do with. */
const valuesOf = (
  fields: RecordField[],
  changes: Change[],
  read: (field: RecordField) => FieldValue = (field) => sumUp(field, changes),
): Values =>
  Object.fromEntries(
    fields
      .filter(({ id }) => changes.some(({ values }) => id in values))
      .map((field) => [field.id, read(field)]),
  );

/**
 * A record's fields and values, with all changes to them. Where people have typed into the record itself, the last one isn't stored
 * yet.
 */
export function readRecord(store: Store, place: Place) {
  const record = findLinkedRecord(store, place.teamId, place.contactId);
  const fields = record ? RECORD_FIELDS[record.type] : [];
  const { values = {} } = store.first(recordValues, place) ?? {};
  const changes: (Change & Partial<Stored>)[] = store.find(recordChanges, place);
  const before = valuesOf(fields, changes);
  const typed = fields.filter(({ id }) => id in before && !isDeepStrictEqual(before[id], values[id] ?? null));
  if (typed.length > 0) {
    const now = typed.map(({ id }) => [id, values[id] ?? null]);
    changes.push({ before, values: Object.fromEntries(now) });
  }
  return { fields, values, changes };
}

type KnownRecord = ReturnType<typeof readRecord>;

/**
 * Makes a record's values anew: what was there and what people typed, with what each meeting brought that still counts. Whatever
 * happens to them goes this way, and `change` is what it does to the stored changes.
 */
function remakeValues(store: Store, place: Place, change: (record: KnownRecord) => void): void {
  store.transaction(() => {
    const { fields, values, changes } = readRecord(store, place);
    const stored = changes.map((one) => (one.$id ? one : store.insert(recordChanges, { ...one, ...place })));
    change({ fields, values, changes: stored });
    const { $id } = store.first(recordValues, place) ?? store.insert(recordValues, { ...place, values: {} });
    const made = valuesOf(fields, store.find(recordChanges, place));
    store.update(recordValues, $id, { values: { ...values, ...made } });
  });
}

/** What a record may not keep of a meeting. What members typed on its page is theirs, but about the person linked then. */
function lossOf(meeting: Meeting, contactId: string): Change['takenBack'] {
  if (meeting.externalContactId !== contactId) return 'all';
  return meeting.private || meeting.deletionId ? 'told' : undefined;
}

/**
 * Saves values that somebody has chosen on a meeting's page in its linked record. What the record holds already of what the
 * meeting tells is brought by this one, too.
 */
export function saveFields(
  store: Store,
  meeting: Meeting,
  told: Values,
  choose: (held: Values) => [id: string, value: FieldValue][],
): void {
  const { $id: meetingId, teamId, externalContactId } = meeting;
  const place = { teamId, contactId: externalContactId ?? '' };
  remakeValues(store, place, ({ fields, values, changes }) => {
    const chosen = new Map(choose(values));
    const saved = fields.flatMap((field) => {
      const { id } = field;
      const [value, tells] = [values[id] ?? null, told[id]];
      if (!chosen.has(id) && !(tells !== undefined && isHeld(field, value, tells))) return [];
      const after = chosen.has(id) ? chosen.get(id)! : value;
      const latest = changes.findLast(({ told = {}, ...one }) => one.meetingId === meetingId && id in told);
      if (isDeepStrictEqual(after, value) && isDeepStrictEqual(latest?.told?.[id], tells)) return [];
      const before = tells === undefined ? value : sumWithout(field, { meetingId, changes, value });
      return [{ id, before, value: after, tells }];
    });
    if (saved.length === 0) return;
    store.insert(recordChanges, {
      ...place,
      meetingId,
      takenBack: lossOf(meeting, place.contactId),
      before: Object.fromEntries(saved.map(({ id, before }) => [id, before])),
      values: Object.fromEntries(saved.map(({ id, value }) => [id, value])),
      told: Object.fromEntries(saved.flatMap(({ id, tells }) => (tells === undefined ? [] : [[id, tells]]))),
    });
  });
}

/** Has records lose the values of a meeting that may not have them, and gives them back to those that may again. */
export function settleFields(store: Store, meeting: Meeting): void {
  const wrong = store
    .find(recordChanges, { meetingId: meeting.$id })
    .filter(({ contactId, takenBack }) => takenBack !== lossOf(meeting, contactId))
    .filter(({ contactId }) => !isOutOfReach(store, meeting, contactId));
  for (const [contactId, changes] of Map.groupBy(wrong, (one) => one.contactId)) {
    const takenBack = lossOf(meeting, contactId);
    remakeValues(store, { teamId: meeting.teamId, contactId }, () => {
      for (const { $id } of changes) store.update(recordChanges, $id, { takenBack });
    });
  }
}

/** Forgets what a meeting told, also where later changes remember it. What members typed on its page stays. */
export function forgetFields(
  store: Store,
  { $id: meetingId, teamId }: Pick<Meeting, '$id' | 'teamId'>,
): void {
  const isOwn = (change: Change) => change.meetingId === meetingId;
  const records = new Set(store.find(recordChanges, { meetingId }).map(({ contactId }) => contactId));
  for (const contactId of records) {
    remakeValues(store, { teamId, contactId }, ({ fields, changes }) => {
      const others = changes.map(
        (change): Change => ({
          ...change,
          takenBack: isOwn(change) ? (change.takenBack ?? 'told') : undefined,
        }),
      );
      for (const [index, change] of changes.entries()) {
        const valuesAfter = (count: number) =>
          valuesOf(fields, [change], (field) =>
            sumUp(field, others.slice(0, count), startOf(field, changes)),
          );
        store.update(recordChanges, change.$id!, {
          before: valuesAfter(index),
          values: valuesAfter(index + 1),
          ...(isOwn(change) && { meetingId: undefined, told: undefined, takenBack: undefined }),
        });
      }
    });
  }
}
