/*
 * Checks through the endpoints how a meeting is linked to a record of a tracking system and which
 * note links come with it. Records are put straight into the store, then linked by request and
 * read back from the meeting's details. The first test finds, links and unlinks a candidate
 * together with a job; the second follows the note action while the meeting's type and the
 * member's choice change. Steps build on the state that earlier ones leave, so their order
 * matters.
 */
import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting } from './meetings.ts';

const { store, ask, add } = serviceInMemory();
const { integrations, meetings: calls } = endpoints.v1.teams;

it('links a record of the tracking system and what belongs to it', async () => {
  const ben = add('Contributor');
  const { teamId } = ben;
  const person = { teamId, emails: ['ada@example.com'], phoneNumbers: [] };
  store.insert(trackingRecords, {
    ...person,
    system: 'bullhorn',
    type: 'candidate',
    number: '17',
    name: 'Ada Byron',
  });
  store.insert(trackingRecords, {
    ...person,
    system: 'bullhorn',
    type: 'job',
    number: '4',
    name: 'Engineer',
    emails: [],
  });
  // The hint "byr" finds "Ada Byron" whatever the case, but not the job "Engineer".
  const found = await ask(ben, 'GET', `${integrations.contacts.getContacts(teamId)}?limit=5&hint=byr`);
  expect(found.content).toEqual({ deals: [expect.objectContaining({ id: 'bullhorn-candidate-17' })] });

  const { $id } = makeMeeting(store, ben);
  const details = async () => (await ask(ben, 'GET', calls.meetingDetails(teamId, $id))).data;
  const link = (contactId: string | null, noteLinks: object[] = []) =>
    ask(ben, 'POST', calls.functions.linkContact(teamId, $id), { contactId, noteLinks });
  const searchJobs = () => ask(ben, 'GET', `${calls.notes.searchNoteLinks(teamId, $id, 'jobOrder')}?hint=`);
  // Nothing is linked yet, so no system narrows this search. The result is kept to compare with
  // the one made after linking.
  const jobs = await searchJobs();
  // The id is sent without its system and comes back as "bullhorn-candidate-17". The action is
  // sent without a value and comes back as null.
  await link('candidate-17', [{ id: 'jobOrder', value: jobs.data[0].value }, { id: 'noteAction' }]);
  expect(await details()).toMatchObject({
    meeting: { externalContactId: 'bullhorn-candidate-17' },
    contact: { id: 'bullhorn-candidate-17', name: 'Ada Byron', source: 'bullhorn' },
    noteLinks: [{ displayValue: 'Engineer' }, { value: null }],
  });
  // Another system's positions are unknown to the one that holds the record.
  store.insert(trackingRecords, { ...person, system: 'loxo', type: 'job', number: '5', name: 'Baker' });
  expect((await searchJobs()).data).toEqual(jobs.data);

  // An unknown record is refused before anything is written.
  expect((await link('candidate-99')).status).toBe(404);
  // Unlinking drops the job and the action along with the contact.
  await link(null);
  const unlinked = await details();
  expect(unlinked).toMatchObject({ meeting: { externalContactId: null }, noteLinks: [] });
  expect(unlinked.contact).toBeUndefined();
});

it('files the notes as the meeting’s type says, until something else is chosen', async () => {
  const ben = add('Contributor');
  const { teamId } = ben;
  const ada = {
    teamId,
    system: 'bullhorn',
    type: 'candidate',
    number: '17',
    name: 'Ada',
    phoneNumbers: [],
  } as const;
  store.insert(trackingRecords, { ...ada, phoneNumbers: [], emails: [] });
  const [screening, intake] = ['Screening Call', 'Client Meeting'].map(
    (activityType) => makeMeetingType(store, ben, { name: activityType, activityType }).$id,
  );
  const { $id } = makeMeeting(store, ben, { meeting: { meetingTypeId: screening } });
  const { linkContact, changeMeetingType } = calls.functions;
  // Each step gives a path, its body and the action expected afterwards. An action that follows
  // from the type goes when the type is taken away, but "Interview", once chosen, outlasts the
  // change back to the screening type.
  const steps: [path: string, body: object, action: string | null][] = [
    [linkContact(teamId, $id), { contactId: 'candidate-17' }, 'Screening Call'],
    [changeMeetingType(teamId, $id), { meetingTypeId: null }, null],
    [changeMeetingType(teamId, $id), { meetingTypeId: intake }, 'Client Meeting'],
    [
      linkContact(teamId, $id),
      { contactId: 'candidate-17', noteLinks: [{ id: 'noteAction', value: 'Interview' }] },
      'Interview',
    ],
    [changeMeetingType(teamId, $id), { meetingTypeId: screening }, 'Interview'],
  ];
  for (const [path, body, action] of steps) {
    // The answer's status isn't looked at, so a request that fails shows only as a wrong action
    // below.
    await ask(ben, 'POST', path, body);
    const { noteLinks } = (await ask(ben, 'GET', calls.meetingDetails(teamId, $id))).data;
    // The action is the second link, after the job. The body serves as the message, to tell which
    // step failed.
    expect(noteLinks[1], JSON.stringify(body)).toMatchObject({ id: 'noteAction', displayValue: action });
  }
});
