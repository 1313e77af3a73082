import { array, boolean, object, string } from 'yup';
import type { Meeting } from '../../src/capture/meetings.ts';
import { paths } from '../../src/core/api/paths.ts';
import { newId } from '../ids.ts';
import { mayWithMeeting, meetingOf } from '../meeting-access.ts';
import { contentsOfType } from '../meeting-types.ts';
import { meetingContents, meetings, meetingTypes } from '../meetings.ts';
import { Refusal } from '../refusal.ts';
import { type Call, del, get, may, member, missingPermission, post, type Route } from '../routing.ts';
import {
  findTrackingRecord,
  linkedContact,
  noteLinksFor,
  searchTrackingRecords,
  storedContactId,
  toContact,
} from '../tracking-system.ts';

const teamPaths = paths.v1.teams;
const meetingPaths = teamPaths.meetings;
const LARGEST_PAGE = 1000;

function timeOf(meeting: Meeting): string {
  return meeting.startTime || meeting.$createdAt;
}

/** Orders meetings by their time; the id keeps those of the same moment apart, so that no page repeats one. */
function positionOf(meeting: Meeting): string {
  return `${new Date(timeOf(meeting)).toISOString()}_${meeting.$id}`;
}

function readStatuses(text: string | null): unknown[] | undefined {
  if (text === null) return undefined;
  try {
    const statuses: unknown = JSON.parse(text);
    if (Array.isArray(statuses)) return statuses;
  } catch {
    // Told below, like every other text that is no list.
  }
  throw new Refusal(400, 'validation_error', 'status must be a list as JSON text');
}

function readTime(text: string | null): number | undefined {
  if (!text) return undefined;
  const time = Date.parse(text);
  if (Number.isNaN(time)) throw new Refusal(400, 'validation_error', `"${text}" is no date`);
  return time;
}

/** One test for each filter of the request; a meeting is listed when it passes them all. */
function filtersOf(query: URLSearchParams): ((meeting: Meeting & { personIds?: string[] }) => boolean)[] {
  const from = readTime(query.get('fromDate'));
  const to = readTime(query.get('toDate'));
  const statuses = readStatuses(query.get('status'));
  const description = query.get('description')?.trim().toLowerCase();
  const contact = query.get('externalContactId');
  const anyOf = (name: string, valuesOf: (meeting: Meeting & { personIds?: string[] }) => string[]) => {
    const wanted = new Set(query.getAll(name));
    return wanted.size > 0 && ((meeting: Meeting) => valuesOf(meeting).some((value) => wanted.has(value)));
  };
  return [
    from !== undefined && ((meeting: Meeting) => Date.parse(timeOf(meeting)) >= from),
    to !== undefined && ((meeting: Meeting) => Date.parse(timeOf(meeting)) <= to),
    statuses && ((meeting: Meeting) => statuses.includes(meeting.status)),
    description ? (meeting: Meeting) => meeting.description.toLowerCase().includes(description) : false,
    contact ? (meeting: Meeting) => String(meeting.externalContactId) === contact : false,
    anyOf('accountId', (meeting) => [meeting.accountId]),
    // The text "null" asks for the built-in type.
    anyOf('meetingTypeId', (meeting) => [String(meeting.meetingTypeId || null)]),
    anyOf('tag', (meeting) => meeting.tags),
    anyOf('personIds', (meeting) => meeting.personIds ?? []),
  ].filter((test) => typeof test === 'function');
}

function listMeetings({ store, caller, params, query }: Call<typeof meetingPaths.getMeetings>) {
  const filters = filtersOf(query);
  const newestFirst = query.get('orderBy') !== 'dateASC';
  const found = store
    .find(meetings, { teamId: params.teamId })
    .filter((meeting) => !meeting.deletionId && mayWithMeeting(caller, 'view', meeting))
    .filter((meeting) => filters.every((passes) => passes(meeting)))
    .map((meeting) => ({ meeting, position: positionOf(meeting) }))
    .sort((a, b) => (a.position < b.position === newestFirst ? 1 : -1));

  const limit = Math.min(Math.max(Number(query.get('limit')) || 25, 1), LARGEST_PAGE);
  const cursor = query.get('cursor') ?? '0';
  let start = Math.max(Number(query.get('page')) || 0, 0) * limit;
  if (cursor !== '0') {
    start = found.findIndex(({ position }) => (newestFirst ? position < cursor : position > cursor));
    if (start < 0) start = found.length;
  }
  const page = found.slice(start, start + limit);
  return {
    meetings: page.map(({ meeting }) => meeting),
    total: found.length,
    next: start + limit < found.length ? page.at(-1)?.position : null,
  };
}

function meetingDetails(call: Call<typeof meetingPaths.meetingDetails>) {
  const meeting = meetingOf(call, 'view');
  const { $id, $createdAt, $updatedAt, ...contents } =
    call.store.get(meetingContents, meeting.$id) ?? missingContents();
  const { externalContactId, teamId } = meeting;
  return {
    meeting,
    ...contents,
    contact: externalContactId ? linkedContact(call.store, teamId, externalContactId) : undefined,
  };
}

function missingContents(): never {
  throw new Refusal(404, 'meeting_not_found');
}

/** Deleting, restoring and the changes of a single setting of a meeting. */
const changes: Route[] = [
  post(meetingPaths.functions.changeMeetingType, member, async (call) => {
    const { store, params, body } = call;
    const meeting = meetingOf(call, 'edit');
    const { meetingTypeId } = await body(object({ meetingTypeId: string().nullable().defined() }));
    if (meetingTypeId && store.get(meetingTypes, meetingTypeId)?.teamId !== params.teamId) {
      throw new Refusal(404, 'meeting_type_not_found');
    }
    store.transaction(() => {
      store.update(meetings, meeting.$id, { meetingTypeId: meetingTypeId || null });
      store.update(meetingContents, meeting.$id, ({ meetingNotes }) =>
        contentsOfType(store, meetingTypeId, meetingNotes ?? []),
      );
    });
  }),
  post(meetingPaths.functions.setMeetingAutojoin, member, async (call) => {
    const { $id } = meetingOf(call, 'edit');
    const { autoJoinEnabled } = await call.body(object({ autoJoinEnabled: boolean().required() }));
    call.store.update(meetings, $id, ({ tags }) => {
      const others = tags.filter((tag) => tag !== 'autoJoin');
      return { tags: autoJoinEnabled ? [...others, 'autoJoin'] : others };
    });
  }),
  post(meetingPaths.functions.privacySetupForMeetings, may('meetings:private.edit'), async (call) => {
    const { $id, accountId } = meetingOf(call, 'edit');
    if (accountId !== call.caller.account.$id) throw missingPermission();
    const { private: isPrivate } = await call.body(object({ private: boolean().required() }));
    call.store.update(meetings, $id, { private: isPrivate });
  }),
  post(meetingPaths.functions.linkContact, member, async (call) => {
    const { store, params } = call;
    const { $id } = meetingOf(call, 'edit');
    const { contactId, noteLinks } = await call.body(
      object({
        contactId: string().nullable().defined(),
        noteLinks: array(object({ id: string().required(), value: string().nullable() })).default([]),
      }),
    );
    const externalContactId = contactId ? storedContactId(contactId) : null;
    if (externalContactId && !findTrackingRecord(store, params.teamId, externalContactId)) {
      throw new Refusal(404, 'contact_not_found');
    }
    store.transaction(() => {
      store.update(meetings, $id, { externalContactId });
      store.update(meetingContents, $id, {
        noteLinks: externalContactId ? noteLinksFor(store, params.teamId, noteLinks) : [],
      });
    });
  }),
  del(meetingPaths.deleteMeeting, member, (call) => {
    const { $id, deletionId } = meetingOf(call, 'delete');
    if (deletionId) throw new Refusal(404, 'meeting_not_found');
    call.store.update(meetings, $id, { deletionId: newId() });
  }),
  post(meetingPaths.restoreMeeting, member, (call) => {
    call.store.update(meetings, meetingOf(call, 'delete').$id, { deletionId: null });
  }),
];

/** The records of the connected applicant-tracking system. These answers stand outside "data". */
const trackingSystem: Route[] = [
  get(teamPaths.integrations.contacts.getContacts, member, ({ store, params, query }) => {
    const limit = Number(query.get('limit')) || 5;
    const found = searchTrackingRecords(
      store,
      params.teamId,
      ['candidate', 'contact'],
      query.get('hint') ?? '',
    );
    return Response.json({ deals: found.slice(0, limit).map(toContact) });
  }),
  get(teamPaths.integrations.deals.getDealById, member, ({ store, params }) => {
    const record = findTrackingRecord(store, params.teamId, storedContactId(params.contactId));
    if (!record) throw new Refusal(404, 'contact_not_found');
    return Response.json({ deal: toContact(record) });
  }),
  get(teamPaths.integrations.contacts.getContact, member, ({ store, params, query }) => {
    const contactId = storedContactId(params.contactId, query.get('type'));
    const record = findTrackingRecord(store, params.teamId, contactId);
    if (!record) throw new Refusal(404, 'contact_not_found');
    return toContact(record);
  }),
  get(meetingPaths.notes.searchNoteLinks, member, (call) => {
    meetingOf(call, 'view');
    const found = searchTrackingRecords(
      call.store,
      call.params.teamId,
      ['job'],
      call.query.get('hint') ?? '',
    );
    return found.slice(0, 10).map((record) => ({ value: toContact(record).id, displayValue: record.name }));
  }),
];

/** Finding a meeting among the team's, its details, and what is changed from there. */
export const dashboardRoutes: Route[] = [
  get(meetingPaths.getMeetings, may('meetings.view', 'meetings.view_team'), listMeetings),
  get(meetingPaths.meetingDetails, member, meetingDetails),
  ...changes,
  ...trackingSystem,
];
