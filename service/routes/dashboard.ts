import { array, boolean, object, string } from 'yup';
import { paths } from '../../src/core/api/paths.ts';
import { newId } from '../ids.ts';
import { meetingOf } from '../meeting-access.ts';
import { contentsOfType } from '../meeting-types.ts';
import { meetingContents, meetings, meetingTypes } from '../meetings.ts';
import { comparePushed, sendDueNotes } from '../notes-push.ts';
import { Refusal } from '../refusal.ts';
import { type Call, del, get, may, member, missingPermission, post, type Route } from '../routing.ts';
import { type Condition, field } from '../store.ts';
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

function readStatuses(text: string): string {
  try {
    if (Array.isArray(JSON.parse(text))) return text;
  } catch {
    // Told below, like every other text that is no list.
  }
  throw new Refusal(400, 'validation_error', 'status must be a list as JSON text');
}

function readTime(text: string): string {
  const time = new Date(text);
  if (Number.isNaN(time.getTime())) throw new Refusal(400, 'validation_error', `"${text}" is no date`);
  return time.toISOString();
}

const isOneOf = (value: string) => `${value} IN (SELECT value FROM json_each(?))`;
const holdsOneOf = (list: string) =>
  `EXISTS (SELECT 1 FROM json_each(data, '$.${list}') AS entry WHERE ${isOneOf('entry.value')})`;

/** What each filter of the request asks of a meeting. */
const FILTERS: Record<string, (values: string[]) => Condition> = {
  fromDate: ([from = '']) => [`${field('startTime')} >= ?`, readTime(from)],
  toDate: ([to = '']) => [`${field('startTime')} <= ?`, readTime(to)],
  status: ([statuses = '']) => [isOneOf(field('status')), readStatuses(statuses)],
  description: ([text = '']) => [
    `instr(small_letters(${field('description')}), ?) > 0`,
    text.trim().toLowerCase(),
  ],
  accountId: (ids) => [isOneOf(field('accountId')), JSON.stringify(ids)],
  // The text "null" asks for the built-in type, and for no linked record.
  meetingTypeId: (ids) => [isOneOf(`coalesce(${field('meetingTypeId')}, 'null')`), JSON.stringify(ids)],
  externalContactId: (ids) => [
    isOneOf(`coalesce(${field('externalContactId')}, 'null')`),
    JSON.stringify(ids),
  ],
  tag: (tags) => [holdsOneOf('tags'), JSON.stringify(tags)],
  personIds: (ids) => [holdsOneOf('personIds'), JSON.stringify(ids)],
};

function listMeetings({ caller, store, params: { teamId }, query }: Call<typeof meetingPaths.getMeetings>) {
  const filters = Object.entries(FILTERS).flatMap(([name, toCondition]) => {
    const values = query.getAll(name).filter((value) => value !== '');
    return values.length > 0 ? [toCondition(values)] : [];
  });
  const isOwn = `${field('accountId')} = ?`;
  const visible: Condition = [
    `(${isOwn} AND ?) OR (${field('private')} = 0 AND ?)`,
    caller.account.$id,
    Number(caller.may(teamId, 'meetings.view')),
    Number(caller.may(teamId, 'meetings.view_team')),
  ];
  const conditions: Condition[] = [
    [`${field('teamId')} = ?`, teamId],
    [`${field('deletionId')} IS NULL`],
    visible,
    ...filters,
  ];

  // A cursor names the last meeting before the page, by time and id, and how many there were in all:
  // counting thousands takes longer than finding the page.
  const [time = '0', id = '', known] = query.get('cursor')?.split('_') ?? [];
  const isFirst = time === '0';
  const total = isFirst ? store.count(meetings, conditions) : Number(known);
  const [direction, beyond] = query.get('orderBy') === 'dateASC' ? ['ASC', '>'] : ['DESC', '<'];
  const after: Condition = [`(${field('startTime')}, id) ${beyond} (?, ?)`, time, id];
  const limit = Math.min(Math.max(Number(query.get('limit')) || 25, 1), LARGEST_PAGE);
  const found = store.findPage(meetings, isFirst ? conditions : [...conditions, after], {
    orderBy: `${field('startTime')} ${direction}, id ${direction}`,
    // One more than asked for tells whether there is a next page.
    limit: limit + 1,
    offset: Math.max(Number(query.get('page')) || 0, 0) * limit,
  });
  const last = found[limit - 1];
  return {
    meetings: found.slice(0, limit),
    total,
    next: found.length > limit && last ? `${last.startTime}_${last.$id}_${total}` : null,
  };
}

function meetingDetails(call: Call<typeof meetingPaths.meetingDetails>) {
  const meeting = meetingOf(call, 'view');
  const { $id, $createdAt, $updatedAt, ...contents } =
    call.store.get(meetingContents, meeting.$id) ?? missingContents();
  const { externalContactId, teamId } = meeting;
  const { notesPushedAt, isPushDue } = comparePushed(call.store, meeting);
  return {
    meeting: { ...meeting, notesPushedAt },
    ...contents,
    isPushDue,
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
    const meeting = meetingOf(call, 'edit');
    if (meeting.accountId !== call.caller.account.$id) throw missingPermission();
    const { private: isPrivate } = await call.body(object({ private: boolean().required() }));
    call.store.update(meetings, meeting.$id, { private: isPrivate });
    sendDueNotes(call.store, meeting.$id);
  }),
  post(meetingPaths.functions.linkContact, member, async (call) => {
    const { store, params } = call;
    const meeting = meetingOf(call, 'edit');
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
      // How a push to another record ended says nothing of this one.
      const isOther = externalContactId !== meeting.externalContactId;
      store.update(meetings, meeting.$id, { externalContactId, ...(isOther && { statusNotesPush: null }) });
      store.update(meetingContents, meeting.$id, {
        noteLinks: externalContactId ? noteLinksFor(store, params.teamId, noteLinks) : [],
      });
    });
    sendDueNotes(store, meeting.$id);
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
