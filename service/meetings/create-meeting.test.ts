import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';

const { store, ask, add } = serviceInMemory();

it('makes a meeting of the usual type, unless another or none is wished for', async () => {
  const anna = add('Contributor');
  const path = endpoints.v1.teams.createMeeting(anna.teamId);
  const usual = makeMeetingType(store, anna, { name: 'Usual', default: true });
  const other = makeMeetingType(store, anna, { name: 'Other' });
  const typeOf = async (wish: object) =>
    (await ask(anna, 'POST', path, { description: 'Call', ...wish })).data.meeting.meetingTypeId;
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
  const ada = { teamId: anna.teamId, number: '7', type: 'candidate', name: 'Ada', phoneNumbers: [] } as const;
  store.insert(trackingRecords, { ...ada, phoneNumbers: [], emails: ['ada@mail.example'] });
  const linkOf = async (wish: object) =>
    (await ask(anna, 'POST', path, { description: 'Call', participants: ['ada@mail.example'], ...wish })).data
      .meeting.externalContactId;
  expect(await linkOf({})).toBe(contactIdOf(ada));
  expect(await linkOf({ externalContactId: 'contact-3' })).toMatch(/contact-3$/);
  expect(await linkOf({ meetingTypeId: byHand.$id })).toBeNull();
  expect(await linkOf({ participants: ['bo@mail.example'] })).toBeNull();
});
