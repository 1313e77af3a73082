import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { Meeting } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { connections } from '../integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting } from './meetings.ts';

const { store, ask, add } = serviceInMemory();

it('makes a meeting of the usual type, unless another or none is chosen', async () => {
  const anna = add('Contributor');
  const path = endpoints.v1.teams.createMeeting(anna.teamId);
  const usual = makeMeetingType(store, anna, { name: 'Usual', default: true });
  const other = makeMeetingType(store, anna, { name: 'Other' });
  const typeOf = async (given: object) =>
    (await ask(anna, 'POST', path, { description: 'Call', ...given })).data.meeting.meetingTypeId;
  expect(await typeOf({})).toBe(usual.$id);
  expect(await typeOf({ meetingTypeId: other.$id })).toBe(other.$id);
  expect(await typeOf({ meetingTypeId: '' })).toBeNull();
  expect((await ask(anna, 'POST', path, { description: '\u200b ' })).status).toBe(400);
  expect((await ask(add('Viewer', anna.teamId), 'POST', path, { description: 'Call' })).status).toBe(403);
});

it('links the record of whom it is held with, unless its type leaves that to people', async () => {
  const anna = add('Contributor');
  const path = endpoints.v1.teams.createMeeting(anna.teamId);
  const byHand = makeMeetingType(store, anna, { name: 'By Hand', autoLinkContact: false });
  const ada = {
    teamId: anna.teamId,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Ada',
    phoneNumbers: [],
  } as const;
  store.insert(trackingRecords, { ...ada, phoneNumbers: [], emails: ['ada@mail.example'] });
  const linkOf = async (given: object) =>
    (await ask(anna, 'POST', path, { description: 'Call', participants: ['ada@mail.example'], ...given }))
      .data.meeting.externalContactId;
  expect(await linkOf({})).toBe(contactIdOf(ada));
  expect(await linkOf({ externalContactId: 'contact-3' })).toMatch(/contact-3$/);
  // The team's system holds it also while that lets nobody in.
  store.insert(connections, { teamId: anna.teamId, key: 'crelate', status: 'error' });
  expect(await linkOf({ externalContactId: 'contact-3' })).toBe('crelate-contact-3');
  expect(await linkOf({ meetingTypeId: byHand.$id })).toBeNull();
  expect(await linkOf({ participants: ['bo@mail.example'] })).toBeNull();
  expect(await linkOf({ participants: ['Ada@Mail.example'] })).toBe(contactIdOf(ada));

  // Another person's record would get what was said.
  const client = { ...ada, type: 'contact', name: 'Carl (Lumen)' } as const;
  const phoneNumbers = ['+16175550100'];
  store.insert(trackingRecords, { ...client, emails: ['carl@lumen.example'], phoneNumbers });
  store.insert(trackingRecords, { ...ada, number: '8', name: 'Bea', emails: [], phoneNumbers });
  expect(await linkOf({ participants: ['carl@lumen.example'] })).toBe(contactIdOf(client));
  expect(await linkOf({ participants: ['carl@lumen.example', 'ada@mail.example'] })).toBeNull();
  expect(await linkOf({ participants: [], phoneNumbers })).toBeNull();
});

it('keeps a phone number once that comes in two spellings', async () => {
  const anna = add('Contributor');
  const phoneNumbers = ['(617) 555-0100', '+1 617 555 0100', '+16175550100,12', 'anonymous'];
  const path = endpoints.v1.teams.createMeeting(anna.teamId);
  const { data } = await ask(anna, 'POST', path, { description: 'Call', phoneNumbers });
  expect(data.meeting.phoneNumbers).toEqual(['+16175550100', '+16175550100,12', 'anonymous']);
});

it('suggests the scheduled meetings around a time, the one of that name first', async () => {
  const anna = add('Contributor');
  const schedule = (description: string, time: string, tags = ['google_calendar']) =>
    makeMeeting(store, anna, { meeting: { description, startTime: `2026-03-02T${time}:00.000Z`, tags } });
  schedule('Too early', '09:29');
  schedule('Stand-up', '09:30');
  schedule('Call', '10:30');
  schedule('Too late', '10:31');
  schedule('By hand', '10:00', ['local']);
  makeMeeting(store, add('Contributor'), { meeting: { startTime: '2026-03-02T10:00:00.000Z' } });
  const path = endpoints.v1.teams.meetings.functions.getSuggestedMeetings(anna.teamId);
  const { data } = await ask(anna, 'GET', `${path}meetingName=call&currentTime=2026-03-02T10:00:00.000Z`);
  expect(data.suggestedMeetings.map((one: Meeting) => one.description)).toEqual(['Call', 'Stand-up']);
});
