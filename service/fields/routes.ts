import { setTimeout as wait } from 'node:timers/promises';
import { isDeepStrictEqual } from 'node:util';
import { array, mixed, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import type { FieldOfRecord, FieldValue } from '../../src/fields/fields.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { flagValue } from '../integrations/integration-flags.ts';
import { propose, sumUp, sumWithout } from '../integrations/record-changes.ts';
import { fits, RECORD_FIELDS, recordChanges, recordValues } from '../integrations/record-fields.ts';
import { requireTrackingRecord, systemIn } from '../integrations/tracking-system.ts';
import { areNotesDue } from '../meetings/due-texts.ts';
import { type MeetingContext, mayEdit, mayView } from '../meetings/meeting-access.ts';
import { meetingContents } from '../meetings/meetings.ts';
import { teamTextsOf } from '../meetings/team-texts.ts';
import { readRecord, saveFields } from '../meetings/written-fields.ts';
import type { Models } from '../models/model-server.ts';
import { digest } from '../server/digest.ts';
import { Refusal } from '../server/refusal.ts';
import { get, LONG_TEXT, put, type Sends } from '../server/routing.ts';
import { kind, type Store } from '../server/store.ts';
import { unneeded } from '../server/unneeded.ts';
import { shareable } from '../writing/reading/kept-parts.ts';
import { proposeValues } from '../writing/tasks.ts';
import type { Proposals } from '../writing/values/fill-fields.ts';

const { fields } = paths.v1.teams.meetings;

/** The linked record with its current field values. */
function findRecord(store: Store, { teamId, externalContactId }: Meeting) {
  const contactId = externalContactId ?? '';
  const record = requireTrackingRecord(store, teamId, contactId);
  const { values = {} } = store.first(recordValues, { teamId, contactId }) ?? {};
  return { contactId, values, fields: RECORD_FIELDS[record.type] };
}

/** Proposals of a model, and the texts that they were made from; the id is the meeting's. */
const fieldProposals = kind<{ basis: string; values: Proposals }>('field-proposals', { isOfMeeting: true });

/** Digest of all that proposals are made from: the linked record and the texts of the meeting. */
const basisOf = ({ store, meeting }: MeetingContext): string => {
  const { meetingNotes = null, speechData = null } = store.get(meetingContents, meeting.$id) ?? {};
  return digest(JSON.stringify([meeting.externalContactId ?? '', meetingNotes, speechData]));
};

/**
 * Proposals from the meeting's texts for the record's fields, whether or not the record has the values
 * already.
 */
async function proposalsFor(context: MeetingContext, models: Models = context): Promise<Proposals> {
  const { store, meeting } = context;
  const { fields, values } = findRecord(store, meeting);
  const basis = basisOf(context);
  const known = store.get(fieldProposals, meeting.$id);
  if (known?.basis === basis) return known.values;
  const filled = fields.map((field) => ({ ...field, value: values[field.id] }));
  const proposed = await proposeValues(models, filled, shareable(teamTextsOf(store, meeting)));
  const found = Object.fromEntries(
    fields.flatMap((field) => {
      const value = proposed.values[field.id] ?? '';
      return value !== '' && fits(field, value) ? [[field.id, value]] : [];
    }),
  );
  if (proposed.isFinal) store.save(fieldProposals, meeting.$id, { basis, values: found });
  return found;
}

/** Proposals, with what a member has saved from the meeting in another record by mistake. */
function withTakenBack({ store, meeting }: MeetingContext, proposals: Proposals): Proposals {
  const saved = store
    .find(recordChanges, { meetingId: meeting.$id })
    .filter(({ takenBack }) => takenBack === 'all')
    .map((change) => ({ ...change, takenBack: undefined }));
  const brought = findRecord(store, meeting).fields.flatMap((field) => {
    const { id } = field;
    const value = sumUp(field, saved, null);
    const told = saved.findLast(({ values }) => id in values)?.told?.[id];
    // The meeting may tell something else by now.
    const isStanding = !(id in proposals) || isDeepStrictEqual(proposals[id], told);
    return value !== null && isStanding && fits(field, value) ? [[id, value]] : [];
  });
  return { ...proposals, ...Object.fromEntries(brought) };
}

/** Limit for a model, since people wait to see the record's fields. */
const LONGEST_WAIT_MS = 10_000;

/** Time for which the outcome is kept for pages that still wait for it. */
const LONGEST_KEPT_MS = 30_000;

/** Models at work, by meeting and by the texts that they read. */
const reading = new Map<string, { proposals: Promise<Proposals>; since: number }>();

/**
 * Proposals of a model, which reads the meeting for them once its notes are there. Until then, and when it takes too long, plain
 * rules answer, and the page asks again for the model's.
 */
async function proposalsSoon(
  context: MeetingContext,
): Promise<{ proposals: Proposals; isPreliminary: boolean }> {
  const { store, meeting, settings } = context;
  const plain = { settings: {} };
  const isEarly = settings.languageModel !== undefined && areNotesDue(store, meeting);
  const key = `${meeting.$id} ${basisOf(context)} ${isEarly}`;
  const { proposals, since } = reading.get(key) ?? {
    proposals: proposalsFor(context, isEarly ? plain : { ...context, deadline: undefined }).finally(() => {
      // Pages that wait for this ask once more. They must not have a model that can't do it begin anew.
      setTimeout(() => reading.delete(key), settings.languageModel ? LONGEST_KEPT_MS : 0).unref();
    }),
    since: Date.now(),
  };
  reading.set(key, { proposals, since });
  const timeUp = wait(Math.max(0, since + LONGEST_WAIT_MS - Date.now()), undefined, { ref: false });
  // Plain rules would only begin anew.
  const found = await (settings.languageModel ? Promise.race([proposals, timeUp]) : proposals);
  return {
    proposals: found ?? (await proposalsFor(context, plain)),
    isPreliminary: isEarly || found === undefined,
  };
}

async function suggestValues(context: MeetingContext): Promise<FieldOfRecord[]> {
  const { store, meeting } = context;
  const soon = await proposalsSoon(context);
  const proposals = withTakenBack(context, soon.proposals);
  const { contactId } = findRecord(store, meeting);
  const { fields, values, changes } = readRecord(store, { teamId: meeting.teamId, contactId });
  const updated: string[] = JSON.parse(
    String(flagValue(store, meeting.teamId, systemIn(contactId), 'updatedFields') ?? '[]'),
  );
  return fields.map((field) => {
    const { id } = field;
    const value = values[id] ?? null;
    const told = proposals[id];
    const others = sumWithout(field, { meetingId: meeting.$id, changes, value });
    const latest = changes.findLast((change) => change.meetingId === meeting.$id && id in change.values);
    const proposal = told === undefined ? undefined : propose(field, { value, others, told });
    // Members have decided on what the meeting told before.
    const isOpen = !isDeepStrictEqual(value, proposal) && !isDeepStrictEqual(latest?.told?.[id], told);
    const suggested = isOpen && updated.includes(id) ? proposal : undefined;
    return { ...field, recordId: contactId, value, suggested, isPreliminary: soon.isPreliminary };
  });
}

const someValues = object({
  fields: array(
    object({
      id: string().required(),
      recordId: string().required(),
      value: mixed<NonNullable<FieldValue>>().nullable().default(null),
      basis: mixed<NonNullable<FieldValue>>().nullable(),
      // Fields come back as they were read.
      ...unneeded('type', 'schema', 'suggested', 'isPreliminary'),
    }).required(),
  ).required(),
});

/** Most characters of a text that somebody enters: a record remembers all changes, and each is read to add them up. */
const LONGEST_TEXT = 10_000;

const isTooLong = (value: unknown, before: unknown): boolean =>
  typeof value === 'string' && value.length > Math.max(LONGEST_TEXT, String(before ?? '').length);

/** Writes all of the values, or none when one doesn't fit its field. */
async function updateFields(context: MeetingContext & Sends<typeof someValues>): Promise<void> {
  const { store, body } = context;
  const { fields: sent } = await body(someValues);
  // People who save have seen their proposals and wait for no new ones.
  const proposals = withTakenBack(context, await proposalsFor(context, { settings: {} }));
  context.checkAgain();
  const { meeting } = context;
  if (meeting.deletionId) throw new Refusal(404, 'meeting_not_found');
  if (meeting.private) throw new Refusal(409, 'meeting_private');
  const { contactId, fields } = findRecord(store, meeting);
  if (sent.some(({ recordId }) => recordId !== contactId)) throw new Refusal(409, 'linked_record_changed');
  saveFields(store, meeting, proposals, (present) => {
    const isPresent = (id: string, value: unknown) => isDeepStrictEqual(value, present[id] ?? null);
    return sent.flatMap(({ id, value, basis }) => {
      // A field that the member left alone keeps what a colleague has written there since.
      if (isDeepStrictEqual(value, basis)) return id in proposals ? [[id, present[id] ?? null]] : [];
      const isKnown = basis === undefined || isPresent(id, basis) || isPresent(id, value);
      if (!isKnown) throw new Refusal(409, 'record_fields_changed');
      const field = fields.find((each) => each.id === id);
      // Values that are already there count as valid.
      const isFine = field && (fits(field, value) || isPresent(id, value));
      if (!isFine) throw new Refusal(422, 'field_value_invalid');
      if (isTooLong(value, present[id])) throw new Refusal(400, 'text_too_long');
      return [[id, value]];
    });
  });
}

export const fieldRoutes = [
  get(fields.getFieldSuggestions, mayView, suggestValues),
  put(fields.updateMeetingFields, mayEdit, updateFields, LONG_TEXT),
];
