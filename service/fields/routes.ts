import { isDeepStrictEqual } from 'node:util';
import { array, mixed, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { FieldSuggestion, FieldValue } from '../../src/fields/fields.ts';
import type { Meeting } from '../../src/meetings/meetings.ts';
import { findTrackingRecord } from '../integrations/tracking-system.ts';
import { type MeetingCall, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { meetingContents } from '../meetings/meetings.ts';
import { Refusal } from '../server/refusal.ts';
import { get, put, type Route } from '../server/routing.ts';
import type { Store } from '../server/store.ts';
import { proposeValues } from '../writing/propose-values.ts';
import { fits, RECORD_FIELDS, recordValues } from './record-fields.ts';

const { fields } = paths.v1.teams.meetings;

/** The linked record with what its fields hold by now. */
function findRecord(store: Store, { teamId, externalContactId }: Meeting) {
  const contactId = externalContactId ?? '';
  const record = findTrackingRecord(store, teamId, contactId);
  if (!record) throw new Refusal(404, 'contact_not_found');
  const stored = store.first(recordValues, { teamId, contactId });
  const { $id, values = {}, decided = {} } = stored ?? {};
  return { $id, contactId, values, decided, fields: RECORD_FIELDS[record.type] };
}

/** What the meeting says for the record's fields, whether the record has it by now or not. */
function proposalsFor(store: Store, meeting: Meeting): Promise<Map<string, FieldValue>> {
  const { fields, values } = findRecord(store, meeting);
  const texts = store.get(meetingContents, meeting.$id) ?? { meetingNotes: null, speechData: null };
  return proposeValues(
    fields.map((field) => ({ ...field, value: values[field.id] })),
    texts,
  );
}

/** The record that the field is one of. It comes back with what is to be written. */
interface FieldOfRecord extends FieldSuggestion {
  recordId: string;
}

async function suggestValues({ store, meeting }: MeetingCall): Promise<FieldOfRecord[]> {
  const proposals = await proposalsFor(store, meeting);
  const { contactId, fields, values, decided } = findRecord(store, meeting);
  return fields.map((field) => {
    const value = values[field.id] ?? null;
    const proposal = proposals.get(field.id);
    const isOpen = [value, decided[meeting.$id]?.[field.id]].every(
      (one) => !isDeepStrictEqual(one, proposal),
    );
    return { ...field, recordId: contactId, value, suggested: isOpen ? proposal : undefined };
  });
}

/** Writes all of the values or, when one doesn't fit its field, none. */
async function updateFields({ store, meeting, body }: MeetingCall): Promise<void> {
  const { fields: sent } = await body(
    object({
      fields: array(
        object({
          id: string().required(),
          recordId: string().required(),
          value: mixed<NonNullable<FieldValue>>().nullable().default(null),
        }).required(),
      ).required(),
    }),
  );
  const proposals = await proposalsFor(store, meeting);
  store.transaction(() => {
    const { $id, contactId, values, decided, fields } = findRecord(store, meeting);
    if (sent.some(({ recordId }) => recordId !== contactId)) throw new Refusal(409, 'linked_record_changed');
    for (const { id, value } of sent) {
      const field = fields.find((each) => each.id === id);
      // A value that is there already changes nothing.
      const isFine = field && (fits(field, value) || isDeepStrictEqual(value, values[id] ?? null));
      if (!isFine) throw new Refusal(422, 'field_value_invalid');
    }
    const written = Object.fromEntries(sent.map(({ id, value }) => [id, value]));
    const known = sent.flatMap(({ id }) => (proposals.has(id) ? [[id, proposals.get(id)]] : []));
    const content = {
      teamId: meeting.teamId,
      contactId,
      values: { ...values, ...written },
      decided: { ...decided, [meeting.$id]: { ...decided[meeting.$id], ...Object.fromEntries(known) } },
    };
    if ($id) store.update(recordValues, $id, content);
    else store.insert(recordValues, content);
  });
}

export const fieldRoutes: Route[] = [
  get(fields.getFieldSuggestions, mayView, suggestValues),
  put(fields.updateMeetingFields, mayEdit, updateFields),
];
