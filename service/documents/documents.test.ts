import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FollowUpDocument } from '../../src/meetings/meeting-details.ts';
import { makeNote } from '../../tests/make-note.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { recordValues } from '../integrations/record-fields.ts';
import { connections } from '../integrations/team-integrations.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { makeMeetingType, meetingTypes } from '../meeting-types/meeting-types.ts';
import { feedingSources } from '../meetings/feeding-sources.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import { publishedDocuments, publishWaitingDocuments } from '../meetings/published-documents.ts';
import { makePerson } from '../people/persons.ts';
import type { Member } from '../teams/make-team.ts';
import { firstDocumentMails, writeFirstDocuments } from './deliver.ts';
import { writeText } from './documents.ts';

const { service, store, app, ask, add } = serviceInMemory();
const { documents: calls, regenerateAllDocuments, meetingDetails } = endpoints.v1.teams.meetings;

const template = { name: 'Profile', value: '<h2>[Name]</h2><p>[Notice]</p>', upload: true, email: true };

let owner: Member;
let ids: [teamId: string, meetingId: string];
let typeId: string;

beforeEach(async () => {
  owner = add('Contributor');
  const { teamId } = owner;
  const record = {
    teamId,
    number: '7',
    system: 'bullhorn',
    type: 'candidate',
    name: 'Łukasz Zając',
  } as const;
  store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
  typeId = makeMeetingType(store, owner, { name: 'Interview', documentTemplates: [template] }).$id;
  const meeting = makeMeeting(store, owner, {
    meeting: { meetingTypeId: typeId, externalContactId: contactIdOf(record), status: 'doc-gen' },
    contents: {
      meetingNotes: [makeNote('Notice', { combinedNote: '<p>Too long for us</p>' })],
      speechData: [{ speaker: 'Łukasz Zając', text: 'Four weeks’ notice.', start: 0, end: 900 }],
    },
  });
  ids = [teamId, meeting.$id];
  await writeFirstDocuments(service, meeting);
});

const stored = () => store.get(meetingContents, ids[1])?.documents ?? [];
const textOf = (name: string) => stored().find((document) => document.name === name)?.text;

function upload(
  name: string,
  text: string,
  { member = owner, basis }: { member?: Member; basis?: string } = {},
) {
  const form = new FormData();
  if (basis !== undefined) form.append('basis', basis);
  form.append('file', new File([text], name, { type: 'text/plain' }));
  return ask(member, 'POST', calls.uploadMeetingDocument(...ids), form);
}

it("writes the type's documents once, and publishes them where the template says", async () => {
  await writeFirstDocuments(service, store.get(meetings, ids[1])!);
  const text = '<h2>Łukasz Zając</h2><p>Four weeks</p>';
  const details = (await ask(owner, 'GET', meetingDetails(...ids))).data;
  const { updatedAt } = details.documents[0];
  const size = Buffer.byteLength(text);
  expect(details.documents).toEqual([
    {
      name: 'Profile',
      type: 'predefined',
      updatedAt,
      size,
      hasGaps: false,
      isUnpublished: false,
      mayBeOfAnother: false,
    },
  ]);
  expect(store.find(publishedDocuments, { meetingId: ids[1] })).toMatchObject([{ name: 'Profile', text }]);
});

it('greets the person behind the number that was called, also where nobody has linked them', async () => {
  const { $id } = makePerson(store, owner.teamId, { firstName: 'Ada', lastName: 'Byron' });
  const meeting = makeMeeting(store, owner, { meeting: { personIds: [$id] } });
  expect(await writeText(service, meeting, '<p>Dear [first name],</p>')).toBe('<p>Dear Ada,</p>');
});

it('publishes no document with gaps by itself, but mails it to the owner', async () => {
  const value = '<p>[Notice] <a href="[notice]">More</a></p>';
  const openValue = `${value}<p>[Hobbies]</p>`;
  const [whole, open, mailed, kept] = [
    { ...template, name: 'Whole', value },
    { ...template, name: 'Open', value: openValue },
    { ...template, name: 'Mailed', value: openValue, upload: false },
    { ...template, name: 'Kept', value: openValue, upload: false, email: false },
  ];
  store.update(meetingTypes, typeId, { documentTemplates: [whole, open, mailed, kept] });
  const meeting = store.get(meetings, ids[1])!;
  await writeFirstDocuments(service, meeting);
  const subjects = (await firstDocumentMails(store, meeting)).map(({ subject }) => subject);
  const published = store.find(publishedDocuments, { meetingId: ids[1] }).map(({ name }) => name);
  expect(published).toEqual(['Profile', 'Whole']);
  expect(subjects.flatMap((one) => /Whole|Open|Mailed|Kept/.exec(one) ?? [])).toEqual([
    'Whole',
    'Open',
    'Mailed',
  ]);

  // Whoever fills the gaps learns that nothing is published yet.
  const unpublished = async () => {
    const { documents } = (await ask(owner, 'GET', meetingDetails(...ids))).data;
    const told = documents.filter((one: FollowUpDocument) => one.isUnpublished);
    return told.map((one: FollowUpDocument) => [one.name, one.hasGaps]);
  };
  expect(await unpublished()).toEqual([['Open', true]]);
  await upload('Open', '<p>Whole</p>');
  expect(await unpublished()).toEqual([['Open', false]]);
  await ask(owner, 'POST', calls.publishMeetingDocument(...ids, 'Open'));
  expect(await unpublished()).toEqual([]);
});

it('leaves it to a member to publish what somebody told who may have answered in the person’s place', async () => {
  const published = () => store.first(publishedDocuments, { meetingId: ids[1] });
  store.remove(publishedDocuments, published()!.$id);
  store.update(meetingContents, ids[1], {
    speechData: [{ speaker: 'Speaker 2', text: 'Six weeks’ notice.', start: 0, end: 900 }],
  });
  await writeFirstDocuments(service, store.get(meetings, ids[1])!);
  expect(textOf('Profile')).toContain('Six weeks');
  expect(published()).toBeUndefined();
  const mayBeOfAnother = async () =>
    (await ask(owner, 'GET', meetingDetails(...ids))).data.documents[0].mayBeOfAnother;
  expect(await mayBeOfAnother()).toBe(true);
  await ask(owner, 'POST', calls.publishMeetingDocument(...ids, 'Profile'));
  expect(published()?.text).toContain('Six weeks');
  expect(await mayBeOfAnother()).toBe(false);
});

it.each<[string, { speakers: string[]; tags?: string[]; isCall?: boolean; value?: string }, boolean]>([
  ['what the other side of a call told', { speakers: ['Speaker 1', 'Speaker 2'], isCall: true }, true],
  ['what stands in a message', { speakers: ['Speaker 1'], tags: ['voicemail'] }, true],
  ['what a member has dictated', { speakers: [''] }, true],
  ['what any of two strangers told', { speakers: ['Speaker 1', 'Speaker 2'] }, false],
  [
    'nothing of their talk',
    { speakers: ['Speaker 1', 'Speaker 2'], value: '<p>Dear [first name],</p>' },
    true,
  ],
])(
  'lets a document go by itself that tells %s, or doesn’t',
  async (_, { speakers, tags = [], isCall, value }, isSent) => {
    const [teamId, meetingId] = ids;
    for (const { $id } of store.find(publishedDocuments, { meetingId }))
      store.remove(publishedDocuments, $id);
    store.update(meetingTypes, typeId, {
      documentTemplates: [{ ...template, value: value ?? template.value }],
    });
    store.update(meetings, meetingId, { tags });
    const call = {
      teamId,
      meetingId,
      accountId: owner.accountId,
      type: 'phone',
      details: {},
      hasRecorded: true,
    };
    if (isCall) store.insert(feedingSources, call as never);
    store.update(meetingContents, meetingId, {
      speechData: speakers.map((speaker, start) => {
        const text = start === speakers.length - 1 ? 'Six weeks’ notice.' : 'Hello.';
        return { speaker, text, start, end: start };
      }),
    });
    await writeFirstDocuments(service, store.get(meetings, meetingId)!);
    expect(store.find(publishedDocuments, { meetingId })).toHaveLength(isSent ? 1 : 0);
  },
);

it('publishes what is due once the tracking system is connected and the meeting there for all', async () => {
  const meeting = store.get(meetings, ids[1])!;
  const connection = store.insert(connections, { teamId: ids[0], key: 'bullhorn', status: 'error' });
  const write = (text: string) => {
    store.update(meetingContents, ids[1], {
      speechData: [{ speaker: 'Łukasz Zając', text, start: 0, end: 900 }],
    });
    return writeFirstDocuments(service, meeting);
  };
  const published = () => {
    publishWaitingDocuments(store);
    return store.first(publishedDocuments, { meetingId: ids[1] })?.text;
  };
  await write('Six weeks’ notice.');
  expect(published()).toContain('Four weeks');
  store.update(meetings, ids[1], { private: true });
  store.update(connections, connection.$id, { status: 'connected' });
  expect(published()).toContain('Four weeks');
  store.update(meetings, ids[1], { private: false });
  expect(published()).toContain('Six weeks');

  // Deleted while the document was written.
  store.update(meetings, ids[1], { deletionId: 'x' });
  await write('Two weeks’ notice.');
  expect(published()).toContain('Six weeks');
  store.update(meetings, ids[1], { deletionId: null });
  expect(published()).toContain('Two weeks');
});

it('writes a document again once the transcript has come, unless somebody has changed it', async () => {
  const meeting = store.get(meetings, ids[1])!;
  const said = (text: string) => {
    store.update(meetingContents, ids[1], {
      speechData: [{ speaker: 'Łukasz Zając', text, start: 0, end: 900 }],
    });
    return writeFirstDocuments(service, meeting);
  };
  await said('Six weeks’ notice.');
  expect(textOf('Profile')).toContain('Six weeks');
  await upload('Profile', '<p>By hand</p>');
  await said('Two weeks’ notice.');
  expect(textOf('Profile')).toBe('<p>By hand</p>');
});

it.each([
  ['all documents', () => regenerateAllDocuments(...ids)],
  ['one document', () => calls.regenerateNewMeetingDocument(...ids, 'Profile')],
])('names whoever is linked after a member had %s written anew', async (_, path) => {
  const meeting = store.update(meetings, ids[1], { externalContactId: null })!;
  await ask(owner, 'POST', path());
  expect(textOf('Profile')).not.toContain('Zając');
  await writeFirstDocuments(service, { ...meeting, externalContactId: 'bullhorn-candidate-7' });
  expect(textOf('Profile')).toContain('Łukasz Zając');
});

it('publishes no document that still names whoever was linked before, unless a member has changed it', async () => {
  const publish = () => ask(owner, 'POST', calls.publishMeetingDocument(...ids, 'Profile'));
  const ada = { teamId: ids[0], number: '8', system: 'bullhorn', type: 'candidate', name: 'Ada' } as const;
  store.insert(trackingRecords, { ...ada, emails: [], phoneNumbers: [] });
  store.update(meetings, ids[1], { status: 'completed' });
  const { linkContact } = endpoints.v1.teams.meetings.functions;
  await ask(owner, 'POST', linkContact(...ids), { contactId: 'candidate-8' });
  expect(await publish()).toMatchObject({ code: 'document_due' });
  await upload('Profile', '<p>Ada, by hand</p>');
  expect(await publish()).toMatchObject({ status: 204 });
});

it('leaves what members changed or deleted while a model was writing', async () => {
  const [changed, deleted] = ['Changed', 'Deleted'].map((name) => ({ ...template, name }));
  store.update(meetingTypes, typeId, { documentTemplates: [template, changed!, deleted!] });
  const meeting = store.get(meetings, ids[1])!;
  await writeFirstDocuments(service, meeting);
  const remove = (name: string) => ask(owner, 'DELETE', calls.deleteMeetingDocument(...ids, name));
  await remove('Profile');
  const models = await startModels({
    hear: () => undefined,
    write: async (_task, _material, [name = ''] = []) => {
      await upload('Changed', 'By hand');
      await remove('Deleted');
      return { [name]: 'By a model' };
    },
  });
  await writeFirstDocuments({ ...service, ...models }, meeting);
  await writeFirstDocuments({ ...service, ...models }, meeting);
  models.stop();
  expect(stored()).toMatchObject([{ name: 'Changed', text: 'By hand' }]);
});

it('stores nothing for somebody who has left the team while a model was writing', async () => {
  const { teamId, accountId } = owner;
  const models = await startModels({
    hear: () => undefined,
    write: async (_task, _material, [name = ''] = []) => {
      await ask(
        add('Owner', teamId),
        'DELETE',
        endpoints.v1.teams.members.deleteTeamMember(teamId, accountId),
      );
      return { [name]: 'By a model' };
    },
  });
  service.settings.languageModel = models.settings.languageModel;
  const body = { filename: 'Late', template: '<p>[Notice]</p>' };
  expect(await ask(owner, 'POST', calls.createMeetingDocument(...ids), body)).toMatchObject({ status: 404 });
  service.settings.languageModel = undefined;
  models.stop();
  expect(textOf('Late')).toBeUndefined();
});

it('keeps what two members change in one document at the same time', async () => {
  const basis = textOf('Profile')!;
  await upload('Profile', basis.replace('Four', 'Three'), { basis });
  await upload('Profile', `${basis}<p>Asks for 95,000.</p>`, { basis });
  expect(textOf('Profile')).toBe('<h2>Łukasz Zając</h2><p>Three weeks</p><p>Asks for 95,000.</p>');
});

it('leaves members’ own documents alone when it writes the others anew', async () => {
  const create = (filename: string, template = '<p>[Notice]</p>') =>
    ask(owner, 'POST', calls.createMeetingDocument(...ids), { filename, template });
  expect(await create('Mine')).toMatchObject({ status: 204 });
  expect(await create('Long', `<p>${'Our terms. '.repeat(20_000)}</p>`)).toMatchObject({ status: 204 });
  await ask(owner, 'DELETE', calls.deleteMeetingDocument(...ids, 'Long'));
  for (const [name, status] of [
    ['Mine', 409],
    ['Profile', 409],
    ['.', 400],
    ['..', 400],
    [' ', 400],
  ] as const) {
    expect(await create(name), name).toMatchObject({ status });
  }
  await upload('Mine', '<p>By hand</p>');
  await upload('Profile', '<p>By hand</p>');
  store.update(meetingTypes, typeId, { documentTemplates: [{ ...template, value: '<p>New [Notice]</p>' }] });
  await ask(owner, 'POST', regenerateAllDocuments(...ids));
  expect([textOf('Profile'), textOf('Mine')]).toEqual(['<p>New four weeks</p>', '<p>By hand</p>']);

  // A document of the type that the meeting had before is still there.
  store.update(meetings, ids[1], { meetingTypeId: null });
  await upload('Profile', '<p>By hand</p>');
  expect((await ask(owner, 'POST', calls.regenerateNewMeetingDocument(...ids, 'Profile'))).data).toBe(
    textOf('Profile'),
  );
  await ask(owner, 'POST', regenerateAllDocuments(...ids));
  expect(textOf('Profile')).toBe('<p>New four weeks</p>');
  await ask(owner, 'DELETE', calls.deleteMeetingDocument(...ids, 'Profile'));
  expect(await ask(owner, 'POST', regenerateAllDocuments(...ids))).toMatchObject({
    code: 'no_document_templates',
  });
  expect(await ask(owner, 'POST', calls.regenerateNewMeetingDocument(...ids, 'Mine'))).toMatchObject({
    status: 409,
  });
});

it.each(['Offer – 50% / more?', 'Say "hi" & ołówek', 'a\\b/../c', "O'Brien (1); x=2.pdf"])(
  'reads, stores and deletes a document named %s',
  async (name) => {
    await ask(owner, 'POST', calls.createMeetingDocument(...ids), { filename: name, template: '<p>a</p>' });
    expect(await upload(name, '<p>Żółć</p>')).toMatchObject({ status: 204 });
    const read = async (type = '') =>
      app.request(calls.getMeetingDocument(...ids, name) + type, {
        headers: { 'x-access-token': (await owner.signIn()).access },
      });
    expect(await (await read()).text()).toBe('<p>Żółć</p>');
    const file = await read('?mediaType=text/plain');
    expect(await file.text()).toBe('Żółć');
    const saved = file.headers.get('content-disposition')?.split("UTF-8''")[1] ?? '';
    expect(decodeURIComponent(saved)).toBe(`${name}.txt`);
    expect(
      Buffer.from(await (await read('?mediaType=application/pdf')).arrayBuffer())
        .subarray(0, 5)
        .toString(),
    ).toBe('%PDF-');
    await ask(owner, 'DELETE', calls.deleteMeetingDocument(...ids, name));
    expect(textOf(name)).toBeUndefined();
    expect(await upload(name, 'late')).toMatchObject({ status: 404, code: 'document_not_found' });
  },
);

it('follows an instruction, or says that it can’t', async () => {
  const edit = (prompt: string) =>
    ask(owner, 'POST', calls.regenerateExistingMeetingDocument(...ids), {
      document: '<p>Dan waits.</p>',
      prompt,
    });
  expect((await edit('Replace Dan with Eva')).data).toBe('<p>Eva waits.</p>');
  expect(await edit('Replace Ann with Eva')).toMatchObject({ status: 422, code: 'prompt_changed_nothing' });
});

it('lets viewers read, mail and publish, and change nothing', async () => {
  const viewer = add('Viewer', ids[0]);
  const name = [...ids, 'Profile'] as const;
  for (const [method, path, status] of [
    ['GET', calls.getMeetingDocument(...name), 200],
    ['POST', calls.emailMeetingDocument(...name), 204],
    ['POST', calls.publishMeetingDocument(...name), 204],
    ['POST', calls.regenerateNewMeetingDocument(...name), 403],
    ['POST', calls.regenerateExistingMeetingDocument(...ids), 403],
    ['POST', regenerateAllDocuments(...ids), 403],
    ['POST', calls.createMeetingDocument(...ids), 403],
    ['DELETE', calls.deleteMeetingDocument(...name), 403],
  ] as const) {
    expect(await ask(viewer, method, path), path).toMatchObject({ status });
  }
  expect(await upload('Profile', 'x', { member: viewer })).toMatchObject({ status: 403 });
  store.update(meetings, ids[1], { private: true });
  expect(await ask(owner, 'POST', calls.publishMeetingDocument(...name))).toMatchObject({
    code: 'meeting_private',
  });
});

it('brackets that the talk leaves open take what is saved in the linked record, but not what somebody earns', async () => {
  const [teamId, meetingId] = ids;
  const contactId = store.get(meetings, meetingId)!.externalContactId!;
  const values = {
    occupation: 'Beekeeper',
    experience: 7,
    salary: { amount: 5, currency: 'USD', timeframe: 'yearly' },
  };
  store.insert(recordValues, { teamId, contactId, values });
  const asked = '<p>[Their job title], [Years of experience], [Notice], [Current salary]</p>';
  expect(await writeText(service, store.get(meetings, meetingId)!, asked)).toBe(
    '<p>Beekeeper, 7, Four weeks, [Current salary]</p>',
  );
});
