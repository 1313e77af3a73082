import type { FieldValue } from '../../src/fields/fields.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { broughtBy, recordValues, writtenFields } from '../integrations/record-fields.ts';
import type { Store } from '../server/store.ts';
import { isOutOfReach } from './out-of-reach.ts';

/** Value that a record has by what meetings have written, or else had before the first of them. */
function writtenValue(store: Store, place: { teamId: string; contactId: string }, id: string): FieldValue {
  const written = store.find(writtenFields, place).filter(({ values }) => id in values);
  const latest = written.findLast(({ isTakenBack }) => !isTakenBack);
  return (latest ? latest.values[id] : written[0]?.before?.[id]) ?? null;
}

/** Takes the field values of a meeting back from records to which it doesn't belong. */
export function takeBackFields(
  store: Store,
  meeting: Meeting,
  isWrongIn: (contactId: string) => boolean,
): void {
  const { $id: meetingId, teamId } = meeting;
  for (const { $id, contactId, values, isTakenBack } of store.find(writtenFields, { meetingId })) {
    if (isTakenBack || !isWrongIn(contactId) || isOutOfReach(store, meeting, contactId)) continue;
    store.update(writtenFields, $id, { isTakenBack: true });
    const record = store.first(recordValues, { teamId, contactId });
    if (!record) continue;
    const restored = Object.keys(values).map((id) => [id, writtenValue(store, { teamId, contactId }, id)]);
    const { [meetingId]: _, ...decided } = record.decided;
    store.update(recordValues, record.$id, {
      values: { ...record.values, ...Object.fromEntries(restored) },
      decided,
    });
  }
}

/** What a meeting brought to a record from which it was taken back. It is proposed for the linked one. */
export const takenBackValues = (store: Store, meetingId: string): Record<string, FieldValue> =>
  Object.assign(
    {},
    ...store
      .find(writtenFields, { meetingId })
      .filter(({ isTakenBack }) => isTakenBack)
      .map(({ values, before = {} }) =>
        Object.fromEntries(Object.entries(values).map(([id, value]) => [id, broughtBy(value, before[id])])),
      ),
  );
