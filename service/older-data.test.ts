/*
 * Checks that renewOlderData brings stored data into the shape that the service reads today. Each
 * test starts a service in memory, stores records as they used to look, often with a cast because
 * today's types forbid that shape, runs the renewal and then reads the store. Several go on to the
 * jobs that use the renewed data, such as announcing, settling records or erasing, since a wrong
 * renewal would show there as a repeated mail or push or a lost meeting. Some run the renewal more
 * than once, as it has to leave finished work alone.
 */
import { expect, it, vi } from 'vitest';
import { endpoints } from '../src/core/api/endpoints.ts';
import type { Meeting } from '../src/meetings/meeting.ts';
import { makeNote } from '../tests/make-note.ts';
import { serviceInMemory } from '../tests/service-in-memory.ts';
import { eraseMeetings } from './erase-meetings.ts';
import { recordChanges, recordValues } from './integrations/record-fields.ts';
import { connections } from './integrations/team-integrations.ts';
import { trackingRecords } from './integrations/tracking-system.ts';
import { makeMeetingType, meetingTypes } from './meeting-types/meeting-types.ts';
import { deletions } from './meetings/deletions.ts';
import { makeMeeting, meetingContents, meetings } from './meetings/meetings.ts';
import { pushedNotes } from './meetings/notes-push.ts';
import { settleRecords } from './meetings/settle-records.ts';
import { renewOlderData } from './older-data.ts';
import { saveFields } from './people/person-fields.ts';
import { persons, withHeardValues } from './people/persons.ts';
import { SUGGESTED_FIELDS } from './people/suggested-fields.ts';
import { resumeAnnouncing } from './processing/announce-meeting.ts';
import { discardedRecordings, recordings } from './recordings/recordings.ts';
import { mails } from './server/mail.ts';
import { roles } from './server/records.ts';
import { kind, Store } from './server/store.ts';
import { deliveries, webhookEvents } from './webhooks/webhooks.ts';
import { ownText } from './writing/reading/kept-parts.ts';

it('shows the meetings of an earlier version, with the people of their talks', async () => {
  const { store, ask, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const { $id } = makeMeeting(store, owner, {
    meeting: { status: 'completed', emails: ['ada@example.com'] },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: '<p>Earns 155k.</p>' })],
      documents: [
        { name: 'Profile', type: 'predefined', template: '', text: '<p>Earns 155k.</p>', updatedAt: '' },
      ],
    },
  });
  // As they were stored before there were persons.
  store.update(meetings, $id, { personIds: undefined } as unknown as Partial<Meeting>);
  // This connection belongs to a meeting and has no key. The renewal removes it, so the last check
  // of this test finds the crelate connection alone.
  store.insert(connections, { teamId, meetingId: $id, details: {} } as unknown as {
    teamId: string;
    key: string;
  });
  store.insert(recordings, { $id, name: 'x', contentType: 'audio/webm', duration: 5, talkStart: 0 } as never);
  // Tracking systems could once be connected without records.
  store.insert(connections, { teamId, key: 'crelate' });

  // The first start is cut off before the last migration is marked as done.
  const save = vi.spyOn(store, 'save').mockImplementation((kind, id, content) => {
    // Throwing at this one id lets the steps before it take effect while the run as a whole fails,
    // as if the process had been stopped there.
    if (id === 'sample-talks') throw new Error('killed');
    // The spy has replaced save on this one object, so the real method is called from the
    // prototype. Calling store.save here would end up in the spy again, without end.
    return Store.prototype.save.call(store, kind, id, content) as never;
  });
  expect(() => renewOlderData(store)).toThrow('killed');
  // From here on, saving works again. The later runs meet data that the stopped one had already
  // changed, so a step that isn't repeatable would show, for example as a second sample notice in
  // the document: splitting at the notice must give two parts, which means that it occurs once.
  save.mockRestore();
  const countAfterStart = () => {
    renewOlderData(store);
    return store.find(trackingRecords, { teamId }).length;
  };
  const count = countAfterStart();
  // The first complete run gives the crelate connection its records, and the second must not add
  // to them. The array's second entry starts that second run, after the count was taken.
  expect([count > 0, countAfterStart()]).toEqual([true, count]);

  expect(store.get(recordings, $id)).toMatchObject({ isSample: true });
  expect(store.get(meetings, $id)?.hasSampleTalk).toBe(true);
  // Nothing that was made of the sample may reach a person's record.
  expect(store.get(meetingContents, $id)?.meetingNotes?.map(ownText)).toEqual(['']);
  // Documents can be shared, so they say what they are.
  expect(store.get(meetingContents, $id)?.documents[0]?.text.split('From a sample talk')).toHaveLength(2);

  const list = await ask(owner, 'GET', endpoints.v1.teams.meetings.getMeetings(teamId));
  // The meeting was stored without personIds, and exactly one person is expected in the list now.
  expect(list.data.meetings).toEqual([expect.objectContaining({ $id, personIds: [expect.any(String)] })]);
  expect(store.find(connections)).toMatchObject([{ key: 'crelate' }]);
});

it('tells nobody of notes that an earlier version had wait, until their first line is deleted', async () => {
  const { service, store, add } = serviceInMemory();
  // While a note holds this line, the meeting must not be announced. Deleting the line is the sign
  // that somebody has checked the notes.
  const line = '<p>Please check this note, which stays in Noterra until you delete this line:</p>';
  const { $id } = makeMeeting(store, add('Owner'), {
    meeting: { status: 'completed', description: 'Ada' },
    contents: { meetingNotes: [makeNote('Pay', { combinedNote: `${line}<p>Earns 62k.</p>` })] },
  });
  // The kind is made on the spot from its stored name, to write the mark that the earlier version
  // left for such a meeting.
  store.save(kind<object>('unchecked-meetings'), $id, {});
  renewOlderData(store);
  // Gives the texts of all mails stored so far, not just of the latest round, so a mail sent twice
  // would appear as a second entry.
  const tell = async () => {
    await resumeAnnouncing(service);
    return store.find(mails).map(({ text }) => text);
  };
  expect(await tell()).toEqual([]);
  store.update(meetingContents, $id, {
    meetingNotes: [makeNote('Pay', { combinedNote: '<p>Earns 62k.</p>' })],
  });
  // The first round sends the mail that was held back, and the second must add none.
  for (let time = 0; time < 2; time++) expect(await tell()).toEqual([expect.stringContaining('Earns 62k.')]);
});

it('gives every team the predefined roles as they are by now, and leaves its own', () => {
  const { store, add } = serviceInMemory();
  const { teamId } = add('Viewer');
  const viewer = store.first(roles, { teamId, name: 'Viewer' })!;
  // The copy keeps the name Viewer but has its own id, the type custom and no scopes. The renewal
  // must therefore not go by the name alone, or it would overwrite this role too.
  const own = store.insert(roles, { ...viewer, $id: 'own', type: 'custom', scopes: [] });
  // One predefined role gets outdated scopes and another is removed, so the renewal has to both
  // correct and add.
  store.update(roles, viewer.$id, { scopes: ['billing.edit'] });
  store.remove(roles, store.first(roles, { teamId, name: 'Contributor' })!.$id);
  renewOlderData(store);
  expect(store.get(roles, viewer.$id)?.scopes).toEqual(viewer.scopes);
  expect(store.get(roles, 'own')).toEqual(own);
  expect(store.find(roles, { teamId, name: 'Contributor' })).toHaveLength(1);
});

it('takes the default from types that only some members can use', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const own = makeMeetingType(store, owner, { name: 'Own', scope: 'account', default: true });
  const shared = makeMeetingType(store, add('Owner'), { name: 'Shared', default: true });
  renewOlderData(store);
  // Both types were stored as default. The one with the scope account loses that, and the one made
  // without a scope in its input keeps it.
  expect([own, shared].map(({ $id }) => store.get(meetingTypes, $id)?.default)).toEqual([false, true]);
});

it('compares notes with what an earlier version has pushed, and sends none of them again', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const person = { number: '7', type: 'candidate', name: 'Ada', emails: [], phoneNumbers: [] } as const;
  // The record is stored without a system, which the renewal has to fill in as bullhorn.
  const { $id: recordId } = store.insert(trackingRecords, { teamId, ...person } as never);
  const contactId = 'bullhorn-candidate-7';
  const { $id: meetingId } = makeMeeting(store, owner, {
    meeting: { status: 'completed', externalContactId: contactId, duration: 60 },
    contents: {
      meetingNotes: [makeNote('Pay', { combinedNote: '<p>155k</p>' })],
      noteLinks: [{ id: 'noteAction', label: 'Note Action', displayValue: 'Interview' }],
    },
  });
  // Two pushes in order: first 150k, then 155k. The later one equals the meeting's present note,
  // so nothing is left to send.
  for (const text of ['<p>150k</p>', '<p>155k</p>']) {
    const notes = [{ name: 'Pay', text }];
    store.insert(pushedNotes, { teamId, meetingId, contactId, notes } as never);
  }
  // The discarded recording has no length yet. The renewal takes it from the meeting's duration,
  // here 60.
  store.save(discardedRecordings, meetingId, {} as never);
  renewOlderData(store);
  expect(store.get(trackingRecords, recordId)?.system).toBe('bullhorn');
  expect(store.get(discardedRecordings, meetingId)?.seconds).toBe(60);
  // Settling would push whatever the record lacks. The count stays at two, so the older pushes
  // were recognised as what the record has.
  settleRecords(store, meetingId);
  expect(store.find(pushedNotes, { meetingId })).toHaveLength(2);

  store.update(meetingContents, meetingId, {
    meetingNotes: [makeNote('Pay', { combinedNote: '<p>160k</p>' })],
  });
  settleRecords(store, meetingId);
  const texts = store.find(pushedNotes, { meetingId }).map(({ notes }) => notes[0]?.text);
  // The change to 160k takes the place of the last push, 155k, instead of adding a third row. The
  // earlier 150k stays as it was.
  expect(texts).toEqual(['<p>150k</p>', '<p>160k</p>']);
});

it('takes from records what an earlier version left there of meetings that don’t count, and nothing else', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const person = { number: '7', type: 'candidate', name: 'Ada', emails: [], phoneNumbers: [] } as const;
  store.insert(trackingRecords, { teamId, system: 'bullhorn', ...person } as never);
  const contactId = 'bullhorn-candidate-7';
  const place = { teamId, contactId };
  const hold = (meeting = {}) =>
    makeMeeting(store, owner, { meeting: { externalContactId: contactId, ...meeting } }).$id;
  // Three meetings for one record: the first is no longer linked to it, the second is private, and
  // just the third still counts.
  const [elsewhere, secret, shown] = [hold({ externalContactId: null }), hold({ private: true }), hold()];
  const save = (meetingId: string, before: object, values: object, isTakenBack?: true) =>
    store.insert(recordChanges, { ...place, meetingId, before, values, isTakenBack } as never);
  // The changes build on each other: this one adds Ill to Old, the next adds Rich and the last
  // adds Kind. This one is marked as taken back, yet its line is still among the record's comments
  // below.
  save(
    elsewhere,
    { comments: 'Old', noticePeriod: null },
    { comments: 'Old\nIll', noticePeriod: 'Now' },
    true,
  );
  save(secret, { comments: 'Old\nIll' }, { comments: 'Old\nIll\nRich' });
  save(shown, { comments: 'Old\nIll\nRich' }, { comments: 'Old\nIll\nRich\nKind', experience: 5 });
  const decided = { [secret]: { comments: 'Rich' }, [shown]: { comments: 'Kind' } };
  // No change wrote occupation, and experience comes from the meeting that counts, so both must
  // survive the renewal.
  const values = { comments: 'Old\nIll\nRich\nKind', noticePeriod: null, experience: 5, occupation: 'Lead' };
  store.insert(recordValues, { ...place, values, decided } as never);
  renewOlderData(store);
  const record = store.first(recordValues, place);
  // Ill and Rich go with the meetings that don't count. Old was there before them, and Kind comes
  // from the shown meeting, which leaves Old and Kind.
  expect(record).toMatchObject({ values: { ...values, comments: 'Old\nKind' } });
  expect(record).not.toHaveProperty('decided');
});

/** Stores a record as it was made and last changed long ago. */
const LONG_AGO = { $createdAt: '2025-01-01T00:00:00.000Z', $updatedAt: '2025-02-01T00:00:00.000Z' };

it('keeps what was deleted long ago for another while, and tells events their meetings', async () => {
  const { service, store, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  const hold = (meeting = {}) =>
    makeMeeting(store, owner, { meeting: { status: 'completed', ...LONG_AGO, ...meeting } }).$id;
  // Neither this deleted meeting nor the private one of an account that left has an entry in
  // deletions, although their dates lie far back.
  const deleted = hold({ deletionId: 'd' });
  const left = hold({ private: true, accountId: 'somebody-who-left' });
  const held = hold({ description: 'Ada' });
  // A later version counted by the clock.
  const counted = hold({ deletionId: 'e' });
  store.insert(deletions, { $id: counted, ...LONG_AGO } as never);
  // The delivery knows just its event, and the event names the meeting in its payload. The renewal
  // follows that path to give the delivery its meetingId.
  store.insert(webhookEvents, { $id: 'event', teamId, payload: { meeting: { id: held } } } as never);
  store.insert(deliveries, { $id: 'delivery', teamId, eventId: 'event' } as never);
  // U+202E makes the text after it run from right to left, so this name would be displayed as
  // ending in exe.pdf. The renewal takes the character out and keeps the rest.
  store.update(meetings, held, { description: 'Ada \u202Efdp.exe' });

  renewOlderData(store);
  // Erasing right after the renewal must spare all three meetings. Their count starts near day 0
  // now, instead of from the old dates.
  await eraseMeetings(service);
  for (const id of [deleted, left, counted]) {
    expect(store.get(meetings, id)).toBeDefined();
    expect(store.get(deletions, id)?.day).toBeCloseTo(0);
  }
  expect(store.get(deliveries, 'delivery')?.meetingId).toBe(held);
  expect(store.get(meetings, held)?.description).toBe('Ada fdp.exe');
});

it('leaves persons all values that were heard of them, with the meetings that told them', () => {
  const { store, add } = serviceInMemory();
  const owner = add('Owner');
  const { teamId } = owner;
  saveFields(store, teamId, SUGGESTED_FIELDS);
  const hold = (personId: string, text: string, meeting = {}) =>
    makeMeeting(store, owner, {
      meeting: { status: 'completed', personIds: [personId], ...meeting },
      contents: { meetingNotes: [makeNote('Talk', { combinedNote: text && `<p>${text}</p>` })] },
    }).$id;
  // The content is spread last, so a test can override any of the defaults, including the dates.
  const makeOlder = ($id: string, content: object) =>
    store.insert(persons, {
      ...{ $id, teamId, firstName: $id, lastName: '', tags: [], emails: [], phoneNumbers: [], documents: [] },
      ...{ sortName: $id, searchText: $id, values: {}, ...LONG_AGO, ...content },
    } as never);
  const valuesOf = ($id: string) => withHeardValues(store, store.get(persons, $id)!).values;

  const heardValues = { 'current-employer': 'Halden', 'desired-position': 'Lead' };
  // Here values repeats what was heard, next to skills, which nobody heard in a talk. The renewal
  // has to tell the two apart.
  makeOlder('ada', { values: { ...heardValues, skills: '["Excel"]' }, heardValues });
  const told = hold('ada', 'Current employer: Halden');
  hold('ada', '', { deletionId: 'missed call' });
  // A later version gave all of them to the last meeting, which was deleted since or never held.
  const missed = hold('tom', '', { deletionId: 'missed call' });
  const deleted = hold('tom', 'Desired position: Lead', { deletionId: 'by hand' });
  // The missed call has an empty note, so it can't have told the employer, and that value stays.
  // The other meeting's note does say Lead, so this value goes with its deletion.
  makeOlder('tom', {
    heard: [
      { key: 'current-employer', value: 'Halden', meetingId: missed },
      { key: 'desired-position', value: 'Lead', meetingId: deleted },
    ],
  });

  renewOlderData(store);
  renewOlderData(store);
  expect(valuesOf('ada')).toEqual({ ...heardValues, skills: '["Excel"]' });
  // The heard values have left the person's own values and are joined in again on reading. The
  // renewal doesn't count as a change of the person, so the date stays.
  expect(store.get(persons, 'ada')).toMatchObject({
    values: { skills: '["Excel"]' },
    $updatedAt: LONG_AGO.$updatedAt,
  });
  expect(valuesOf('tom')).toEqual({ 'current-employer': 'Halden' });
  store.update(meetings, told, { deletionId: 'd' });
  // Deleting the meeting that told of Halden takes that value along. Lead stays, since no note of
  // Ada's meetings mentions it and so none can take it away.
  expect(valuesOf('ada')).toEqual({ 'desired-position': 'Lead', skills: '["Excel"]' });
});
