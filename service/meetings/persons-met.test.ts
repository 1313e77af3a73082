import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { trackingRecords } from '../integrations/tracking-system.ts';
import { makePerson, nameAt, persons } from '../people/persons.ts';
import { callerIds } from '../server/records.ts';
import { calendarEvents, planEvent } from './calendar-events.ts';
import { makeMeeting, meetings } from './meetings.ts';
import { setPersonsMet } from './persons-met.ts';

const { store, ask, add } = serviceInMemory();

it('knows everybody again with whom a meeting was held', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  const ada = {
    teamId,
    system: 'bullhorn',
    type: 'candidate',
    number: '7',
    name: 'Ada Byron King (Analytics)',
  } as const;
  store.insert(trackingRecords, { ...ada, emails: ['ada@x.example'], phoneNumbers: ['+16175550107'] });
  const hold = (meeting: Partial<Meeting>) => {
    const { $id } = makeMeeting(store, anna, { meeting: { status: 'pending', ...meeting } });
    setPersonsMet(store, $id);
    return store.get(meetings, $id)!;
  };
  const everybody = () => store.find(persons, { teamId });

  const number = {
    teamId,
    accountId: anna.accountId,
    value: '+12025550199',
    type: 'callerId',
    scope: 'team',
  } as const;
  store.insert(callerIds, number);
  const unknown = hold({
    phoneNumbers: ['+1 (202) 555-0123', '+1 202 555 0199'],
    emails: [anna.email.toUpperCase(), 'Ada'],
  });
  expect(everybody()).toMatchObject([{ firstName: '', phoneNumbers: [{ value: '+1 (202) 555-0123' }] }]);
  hold({ private: true, emails: ['hidden@x.example'] });
  hold({ status: 'created', emails: ['later@x.example'] });
  expect(everybody()).toHaveLength(1);

  const first = hold({ externalContactId: 'bullhorn-candidate-7' });
  const second = hold({ emails: ['ADA@x.example'], phoneNumbers: ['+12025550123', '+16175550107'] });
  expect(everybody()).toHaveLength(2);
  expect(everybody()[1]).toMatchObject({ firstName: 'Ada', lastName: 'Byron King', tags: ['candidate'] });
  expect(second.personIds).toEqual([...first.personIds, ...unknown.personIds]);

  // Meetings are often linked only afterwards.
  const { linkContact } = endpoints.v1.teams.meetings.functions;
  const later = hold({});
  await ask(anna, 'POST', linkContact(teamId, later.$id), { contactId: 'candidate-7' });
  const list = `${endpoints.v1.teams.meetings.getMeetings(teamId)}personIds=${first.personIds[0]}`;
  expect((await ask(anna, 'GET', list)).data.total).toBe(3);

  // A linked caller from an unknown number is the record's person and no unnamed contact beside them, until
  // unlinked.
  const { getMeetings } = endpoints.v1.teams.meetings;
  const ring = hold({ phoneNumbers: ['+12025550142'] });
  const participants = async () =>
    (await ask(anna, 'GET', getMeetings(teamId))).data.meetings.find(({ $id }: Meeting) => $id === ring.$id)
      .participants;
  expect(await participants()).toEqual([anna.name, '+12025550142']);
  const heard = { heard: [{ key: 'employer', value: 'Halden', meetingId: ring.$id }] };
  store.update(persons, ring.personIds[0]!, heard);
  await ask(anna, 'POST', linkContact(teamId, ring.$id), { contactId: 'candidate-7' });
  expect(store.get(meetings, ring.$id)!.personIds).toEqual(first.personIds);
  expect(store.get(persons, first.personIds[0]!)).toMatchObject(heard);
  expect(await participants()).toEqual([anna.name, 'Ada Byron King']);
  expect(everybody()).toHaveLength(2);
  await ask(anna, 'POST', linkContact(teamId, ring.$id), { contactId: null });
  expect(everybody()).toHaveLength(3);

  // A member who knows the caller enters the number, which brings along what was held with it.
  const dana = makePerson(store, teamId, { firstName: 'Dana' });
  const phoneNumbers = [{ value: '+12025550142', type: 'mobile' }];
  await ask(anna, 'PUT', endpoints.v1.teams.updatePersonMeta(teamId, dana.$id), { phoneNumbers });
  expect(store.get(meetings, ring.$id)!.personIds).toEqual([dana.$id]);
  expect(await participants()).toEqual([anna.name, 'Dana']);
  expect(everybody()).toHaveLength(3);

  const guests = hold({ externalContactId: 'bullhorn-candidate-7', emails: ['guest@x.example'] }).personIds;
  expect(guests).toHaveLength(2);

  const bob = { teamId, system: 'bullhorn', type: 'contact', number: '8', name: 'Bob Ray' } as const;
  store.insert(trackingRecords, { ...bob, phoneNumbers: ['+16175550108'], emails: ['bob@x.example'] });
  const both = hold({ externalContactId: 'bullhorn-candidate-7', phoneNumbers: ['+16175550108'] }).personIds;
  expect(both).toHaveLength(2);
  const [bobsId, ...others] = hold({ emails: ['Bob@X.example'], phoneNumbers: ['Anonymous'] }).personIds;
  expect(store.get(persons, bobsId!)).toMatchObject({ firstName: 'Bob', lastName: 'Ray' });
  expect(others).toEqual([]);
});

it('tells those apart who share a telephone, as at a company, and names neither until their meeting is linked', async () => {
  const anna = add('Contributor');
  const { teamId } = anna;
  const phoneNumbers = ['+16175550100'];
  const [frank, rita] = ['Frank Lowe', 'Rita Hale'].map((name, index) => {
    const record = { teamId, system: 'bullhorn', type: 'contact', number: `${index}`, name } as const;
    store.insert(trackingRecords, { ...record, emails: [], phoneNumbers });
    return `bullhorn-contact-${index}`;
  });
  const hold = (meeting: Partial<Meeting>) => {
    const { $id } = makeMeeting(store, anna, { meeting: { status: 'pending', ...meeting } });
    setPersonsMet(store, $id);
    return $id;
  };
  const metIn = (meetingId: string) =>
    store.get(meetings, meetingId)!.personIds.map((id) => store.get(persons, id)?.firstName);
  const [first, second] = [frank, rita].map((externalContactId) => hold({ externalContactId, phoneNumbers }));
  expect([metIn(first!), metIn(second!)]).toEqual([['Frank'], ['Rita']]);

  const ring = hold({ phoneNumbers });
  expect(metIn(ring)).toEqual(['']);
  expect(nameAt(store, teamId, phoneNumbers[0]!)).toBe(phoneNumbers[0]);
  const { linkContact } = endpoints.v1.teams.meetings.functions;
  await ask(anna, 'POST', linkContact(teamId, ring), { contactId: 'contact-1' });
  expect(metIn(ring)).toEqual(['Rita']);
  expect(store.find(persons, { teamId })).toHaveLength(2);
});

it('knows the names of those whom a calendar has invited', () => {
  const anna = add('Contributor');
  const { teamId, accountId } = anna;
  const guests = [
    { name: 'Grace Brewster Hopper', email: 'Grace@x.example' },
    { name: 'Ada Byron', email: 'ada@x.example' },
  ];
  // Somebody who was met before without a name.
  makePerson(store, teamId, { emails: [{ value: 'ada@x.example', type: 'other' }] });
  const { $id: meetingId } = makeMeeting(store, anna, {
    meeting: { status: 'pending', emails: ['grace@x.example', 'ada@x.example', 'other@x.example'] },
  });
  const calendar = { teamId, accountId, system: 'googleCalendar' };
  const plan = { title: 'Intro', start: new Date(), minutes: 5, guests, isVideoCall: false };
  store.update(calendarEvents, planEvent(store, calendar, plan).$id, { meetingId });
  setPersonsMet(store, meetingId);
  expect(store.find(persons, { teamId }).map(({ firstName, lastName }) => [firstName, lastName])).toEqual([
    ['Ada', 'Byron'],
    ['Grace', 'Brewster Hopper'],
    ['', ''],
  ]);
});
