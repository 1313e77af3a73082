/*
 * Follows one meeting from a newly connected tracking system to the page of the record it was
 * linked to, through the same endpoints that the interface calls. The steps build on each other:
 * the contact comes from the search, the link needs the meeting, and the page is read once notes
 * and a field have been sent. Later steps change the meeting's privacy, the team's flags and its
 * connections, and check what remains visible.
 */
import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FieldSuggestion } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';

const { store, app, ask, add } = serviceInMemory();
const { meetings: meetingPaths, integrations } = endpoints.v1.teams;

test('a newly connected tracking system has records, and shows what a meeting brought to one', async () => {
  const owner = add('Owner');
  const { teamId } = owner;
  const search = async (hint: string) => {
    const { content } = await ask(owner, 'GET', `${integrations.contacts.getContacts(teamId)}?hint=${hint}`);
    return content.deals as { id: string; name: string }[];
  };
  const connect = (type: string) =>
    ask(owner, 'POST', integrations.setIntegrationApiKey(teamId), { type, apiKey: 'k', extras: {} });
  // This has to run before the first connection, as it shows that the people come from the
  // connected system.
  expect(await search('ravi')).toEqual([]);
  await connect('crelate');
  // The rest is kept to prove that exactly one person matches.
  const [ravi, ...others] = await search('ravi');
  expect([ravi?.id, ravi?.name, others]).toEqual([
    expect.stringMatching(/^crelate-candidate-/),
    'Ravi Menon',
    [],
  ]);

  // Flags travel as strings, even a boolean or a list, which is sent as JSON text.
  const set = (key: string, value: string) =>
    ask(owner, 'PUT', integrations.flags.useUpdateIntegrationFlag(teamId, 'crelate', key), { value });
  // The page is expected to hold the transcript, so the flag is on before the contact is linked.
  await set('attachTranscript', 'true');
  const type = makeMeetingType(store, owner, { name: 'Intake', noteDestination: 'Client log' });
  // The description checks escaping, and the note checks cleaning: further down, its bold tag has
  // become strong and its image is gone.
  const { $id } = makeMeeting(store, owner, {
    meeting: { description: 'Screening <1>', status: 'completed', meetingTypeId: type.$id },
    contents: {
      speechData: [{ speaker: 'Ravi', text: 'I fix pipes.', start: 0, end: 900 }],
      meetingNotes: [
        makeNote('Pay', { combinedNote: '<p>Desired salary: <b>170,000 USD</b><img src=x></p>' }),
      ],
    },
  });
  // The job is searched for rather than written down, since its value is made by the service.
  const [job] = (
    await ask(owner, 'GET', `${meetingPaths.notes.searchNoteLinks(teamId, $id, 'jobOrder')}?hint=risk`)
  ).data;
  await ask(owner, 'POST', meetingPaths.functions.linkContact(teamId, $id), {
    contactId: ravi!.id,
    noteLinks: [{ id: 'jobOrder', value: job.value }],
  });
  const [field] = (await ask(owner, 'GET', meetingPaths.fields.getFieldSuggestions(teamId, $id))).data;
  // Whichever field comes first gets a value that occurs nowhere else, so that it can be counted
  // on the page.
  const fields = [{ ...field, value: 'Plumber' }];
  await ask(owner, 'PUT', meetingPaths.fields.updateMeetingFields(teamId, $id), { fields });

  const { contact } = (await ask(owner, 'GET', meetingPaths.meetingDetails(teamId, $id))).data;
  expect(contact).toMatchObject({ name: 'Ravi Menon', source: 'crelate' });
  const page = await (await app.request(contact.link)).text();
  expect(page).toContain('Notes of “Screening &lt;1&gt;”');
  expect(page).toContain('Note Destination: Client log');
  expect(page).toContain('Job Order: Risk Analyst, Brightline Bank');
  expect(page).toContain('<p>Desired salary: <strong>170,000 USD</strong></p>');
  expect(page).toContain('00:00 Ravi: I fix pipes.');
  // Once in the table of the record's present values, and once in the delivery that brought the
  // field.
  expect(page.match(/Plumber/g)).toHaveLength(2);

  // Colleagues read the record, too.
  store.update(meetings, $id, { private: true, description: 'Ravi leaves' });
  // The page reads the meeting's name when it is drawn, so a private meeting's new description
  // must not show, although its notes were sent earlier.
  expect(await (await app.request(contact.link)).text()).not.toContain('Ravi leaves');
  store.update(meetings, $id, { private: false });

  // The notes tell what Ravi wants to earn, for whichever of his fields the team lets meetings fill.
  const proposed = async () => {
    const { data } = await ask(owner, 'GET', meetingPaths.fields.getFieldSuggestions(teamId, $id));
    // Keeps the ids of the fields that have a suggestion and drops the others.
    return data.flatMap(({ id, suggested }: FieldSuggestion) => (suggested ? [id] : []));
  };
  expect(await proposed()).toEqual(['desiredSalary']);
  // The list names another field than desiredSalary, so the same notes now lead to no proposal.
  await set('updatedFields', '["salary"]');
  expect(await proposed()).toEqual([]);

  // Another system knows other people, and one that was disconnected nobody.
  await connect('ashby');
  // With both systems connected, the search joins their people, so the first system's Ravi is
  // still found.
  expect((await search('ravi')).map(({ name }) => name)).toEqual(['Ravi Menon', 'Ravi Dubois']);
  await ask(owner, 'DELETE', `${endpoints.v1.oauth.unregisterOAuth('crelate')}teamId=${teamId}`);
  // Disconnecting takes away that system's people alone.
  expect((await search('ravi')).map(({ name }) => name)).toEqual(['Ravi Dubois']);
});
