/*
 * Tests how fields of a linked record are proposed from a meeting and written back. Most tests put
 * notes or speech into the meeting, read the fields with `readFields`, send some of them back with
 * `write` and read again to see what the record holds. Fields are sent as they were read, with a
 * new `value`, because the service compares them with the present state. The service is shared by
 * all tests, while owner, record and meeting are made anew before each, so a test that changes
 * settings has to undo that.
 */
import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { FieldOfRecord, FieldSuggestion } from '../../src/fields/fields.ts';
import { makeNote } from '../../tests/make-note.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { recordValues } from '../integrations/record-fields.ts';
import { contactIdOf, trackingRecords } from '../integrations/tracking-system.ts';
import { dueTexts, writeLater } from '../meetings/due-texts.ts';
import { makeMeeting, meetingContents, meetings } from '../meetings/meetings.ts';
import type { Member } from '../teams/make-team.ts';

const { service, store, ask, add } = serviceInMemory();
const calls = endpoints.v1.teams.meetings.fields;

let owner: Member;
/**
 * Set before each test and spread into the endpoints, which take the team first and then the
 * meeting.
 */
let ids: [teamId: string, meetingId: string];

/**
 * Returns the id under which a meeting links to the record, not the number.
 */
function addRecord(number: string): string {
  const record = {
    teamId: owner.teamId,
    number,
    system: 'bullhorn',
    type: 'candidate',
    name: `No. ${number}`,
  } as const;
  store.insert(trackingRecords, { ...record, emails: [], phoneNumbers: [] });
  return contactIdOf(record);
}

/**
 * Gives an empty string for a meeting without a link.
 */
const contactIdIn = (meetingId: string) => store.get(meetings, meetingId)?.externalContactId ?? '';

const note = (combinedNote: string) => ({ meetingNotes: [makeNote('Pay', { combinedNote })] });

beforeEach(() => {
  owner = add('Contributor');
  const meeting = { status: 'completed', externalContactId: addRecord('1') } as const;
  // The notes hold two amounts, so the tests can tell the present salary, 155,000, from the
  // desired one, 170,000.
  ids = [
    owner.teamId,
    makeMeeting(store, owner, { meeting, contents: note('<p>Earns $155,000. Wants $170,000</p>') }).$id,
  ];
});

/**
 * The default is looked up at each call, so it is the owner of the running test.
 */
async function readFields(member = owner): Promise<Map<string, FieldSuggestion>> {
  const { data } = await ask(member, 'GET', calls.getFieldSuggestions(...ids));
  return new Map(data.map((field: FieldSuggestion) => [field.id, field]));
}

const write = (fields: unknown[], member = owner) =>
  ask(member, 'PUT', calls.updateMeetingFields(...ids), { fields });

const salary = (amount: number) => ({ amount, currency: 'USD', timeframe: 'yearly' });

it('shows what was written as the present value, and does not propose it again', async () => {
  const before = await readFields();
  // Nothing has been written so far, hence no value beside the proposal.
  expect(before.get('desiredSalary')).toMatchObject({ value: null, suggested: salary(170_000) });
  // The first as proposed, the second corrected.
  const corrected = { ...before.get('desiredSalary'), value: salary(165_000) };
  // The salary is sent as the notes have it. For the desired one, 165,000 is sent where 170,000
  // was proposed.
  expect(await write([{ ...before.get('salary'), value: salary(155_000) }, corrected])).toMatchObject({
    status: 204,
  });
  const after = await readFields();
  // Neither is proposed again, although the notes still say 170,000 while the record holds
  // 165,000.
  const shown = ['salary', 'desiredSalary'].map((id) => [after.get(id)?.value, after.get(id)?.suggested]);
  expect(shown).toEqual([
    [salary(155_000), undefined],
    [salary(165_000), undefined],
  ]);

  store.update(meetingContents, ids[1], note('<p>Wants $180,000</p>'));
  // Notes with another amount, 180,000, bring a proposal again, even though a value was written
  // before.
  expect((await readFields()).get('desiredSalary')?.suggested).toEqual(salary(180_000));
});

it('proposes amounts in the money of the country from which the guest calls, unless they name another', async () => {
  // A British number, so amounts without a currency are taken as pounds.
  store.update(meetings, ids[1], { phoneNumbers: ['+442079460018'] });
  const said = [
    'What are you on?',
    'Forty two thousand.',
    'And what would you like?',
    'Fifty thousand euros.',
  ];
  // Lines follow each other without overlap: the second runs from 900 to 1700, the third starts at
  // 1800. The notes are emptied so that only speech can give a proposal.
  const tell = (lines: string[]) => ({
    meetingNotes: [],
    speechData: lines.map((text, index) => ({
      speaker: '',
      text,
      start: index * 900,
      end: index * 900 + 800,
    })),
  });
  // Only the first question and its answer, in which no currency is named.
  store.update(meetingContents, ids[1], tell(said.slice(0, 2)));
  expect((await readFields()).get('salary')?.suggested).toMatchObject({ amount: 42_000, currency: 'GBP' });
  store.update(meetingContents, ids[1], tell(said));
  expect((await readFields()).get('desiredSalary')?.suggested).toMatchObject({
    amount: 50_000,
    currency: 'EUR',
  });
  // A currency named after the amount, in the same answer, also goes before that of the phone
  // number.
  store.update(meetingContents, ids[1], tell(['What are you on?', 'Forty two thousand, euros of course.']));
  expect((await readFields()).get('salary')?.suggested).toMatchObject({ amount: 42_000, currency: 'EUR' });
});

it('proposes a salary that was typed under the usual title, before the one that was said', async () => {
  // The note has no words such as "wants"; its title alone tells what 95,000 and six weeks mean.
  // The talk says four weeks, so the result shows which source wins.
  const typed = makeNote('Salary and Notice', { combinedNote: '<p>95,000, six weeks</p>' });
  const speechData = [{ speaker: '', text: 'My notice period is four weeks.', start: 0, end: 900 }];
  store.update(meetingContents, ids[1], { meetingNotes: [typed], speechData });
  const fields = await readFields();
  expect(fields.get('desiredSalary')?.suggested).toEqual(salary(95_000));
  expect(fields.get('noticePeriod')?.suggested).toBe('Six weeks');
});

it('proposes what was typed in a meeting with a sample talk, and nothing of that', async () => {
  store.update(meetings, ids[1], { hasSampleTalk: true });
  const speechData = [{ speaker: 'Dan', text: 'My notice period is four weeks.', start: 0, end: 900 }];
  // Replaces the speech only. The notes made before the test stay, and from them comes the
  // 170,000.
  store.update(meetingContents, ids[1], { speechData });
  const fields = await readFields();
  expect(fields.get('desiredSalary')?.suggested).toEqual(salary(170_000));
  expect(fields.get('noticePeriod')?.suggested).toBeUndefined();
});

it('adds to lists and comments what a meeting tells, and takes that, and no more, to another record', async () => {
  const held = { skills: ['python', 'sql'], comments: 'Call her after two.', occupation: 'Analyst' };
  const told = ['Skills: SQL, Spark', 'General Comments: Has a dog', 'Job Title: Engineer'];
  const first = { teamId: ids[0], contactId: contactIdIn(ids[1]) };
  // Keeps to the first record by its contact id, which was read before the meeting is linked to
  // another.
  const inFirst = () => store.first(recordValues, first)?.values;
  store.insert(recordValues, { ...first, values: held });
  store.update(meetingContents, ids[1], note(told.map((line) => `<p>${line}</p>`).join('')));
  const fields = await readFields();
  // SQL is held already and isn't added twice, comments get a new line, and the occupation, a
  // single value, is replaced.
  const grown = {
    skills: ['python', 'sql', 'spark'],
    comments: 'Call her after two.\nHas a dog',
    occupation: 'Engineer',
  };
  // Fields without a proposal give undefined, which `toEqual` ignores; that is why an empty object
  // below means that nothing is proposed.
  const suggested = (read = fields) =>
    Object.fromEntries(Object.keys(held).map((id) => [id, read.get(id)?.suggested]));
  expect(suggested()).toEqual(grown);
  await write(Object.keys(held).map((id) => ({ ...fields.get(id), value: fields.get(id)?.suggested })));
  expect(inFirst()).toEqual(grown);
  expect(suggested(await readFields())).toEqual({});

  const link = endpoints.v1.teams.meetings.functions.linkContact(...ids);
  await ask(owner, 'POST', link, { contactId: addRecord('2') });
  // Emptied so that the proposals for the second record can't come from reading the notes again.
  store.update(meetingContents, ids[1], note(''));
  // Linking to another record has taken the meeting's additions out of the first, which holds
  // again what it did before.
  expect(inFirst()).toEqual(held);
  // Only what the meeting told comes along: "python" and the older comment belong to the first
  // record. SQL does come, as the meeting named it too.
  expect(suggested(await readFields())).toEqual({
    skills: ['sql', 'spark'],
    comments: 'Has a dog',
    occupation: 'Engineer',
  });
});

it('asks a model for the fields once, when the notes are there, and tells it what the record holds', async () => {
  // Hides the `write` of the file within this test. It stands in for the model and records the
  // task and material it is given.
  const write = vi.fn((_task: string, _material: string) => ({
    job_title: { words_that_show_it: 'I lead the shift', value: 'Shift lead' },
  }));
  const models = await startModels({ hear: () => undefined, write });
  Object.assign(service.settings, { languageModel: models.settings.languageModel });
  const [teamId, meetingId] = ids;
  const values = { salary: { ...salary(60_000), currency: 'GBP' }, skills: ['sql'] };
  store.insert(recordValues, { teamId, contactId: contactIdIn(meetingId), values });
  writeLater(store, meetingId, 'summarize');
  // Reads all fields anew at each call, since reading them is what may ask the model.
  const job = async () => {
    const { suggested, isPreliminary } = (await readFields()).get('occupation') as FieldOfRecord;
    return [suggested, isPreliminary];
  };
  // While the notes are still due, fields are marked as preliminary and the model isn't asked,
  // even when the notes change.
  for (const text of ['One', 'I lead the shift']) {
    store.update(meetingContents, meetingId, note(text));
    expect(await job()).toEqual([undefined, true]);
  }
  expect(write).not.toHaveBeenCalled();
  // Now only the step after the summary is due, so the notes count as being there.
  store.update(dueTexts, meetingId, { from: 'doc-gen' });
  // Reads twice, yet the model is called once: the second reading must get by with the first
  // answer.
  for (let times = 0; times < 2; times++) expect(await job()).toEqual(['Shift lead', false]);
  expect(write).toHaveBeenCalledTimes(1);
  const [task, material] = write.mock.calls[0]!;
  expect(task).toContain('record of No. 1');
  // The model gets the held values in words: the amount with currency and period, and the skill
  // "sql" by its label.
  expect(material).toContain('<record>\nCurrent Salary: 60000 GBP yearly\nSkills: SQL\n</record>');
  models.stop();
  // Other tests use the same service and must not find a model that has stopped.
  service.settings.languageModel = undefined;
});

it('tells of no model that reads the meeting where none is set up, however busy the machine is', async () => {
  let now = Date.now();
  // Each look at the clock finds 11 seconds gone, so any measured span seems long, without the
  // test having to wait.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => {
    now += 11_000;
    return now;
  });
  const fields = [...(await readFields()).values()] as FieldOfRecord[];
  clock.mockRestore();
  expect(fields.filter(({ isPreliminary }) => isPreliminary)).toEqual([]);
});

it('writes nothing of a private meeting into the record', async () => {
  // Read before the meeting becomes private, so that the refusal concerns the writing alone.
  const field = { ...(await readFields()).get('salary'), value: salary(155_000) };
  store.update(meetings, ids[1], { private: true });
  expect(await write([field])).toMatchObject({ status: 409, code: 'meeting_private' });
  expect((await readFields()).get('salary')?.value).toBeNull();
});

it.each([
  ['occupation', ''],
  ['experience', '12'],
  ['willRelocate', 'yes'],
  ['status', 'unknown'],
  ['skills', ['python', 'cooking']],
  ['dayRate', { amount: 500, currency: 'XXX' }],
  ['dayRate', 500],
  ['salary', { amount: 500, currency: 'USD' }],
  ['unknown', 'text'],
])('refuses %s = %j, and writes nothing', async (id, value) => {
  const fields = await readFields();
  // A valid field goes first in the same request. That it is still empty afterwards shows that one
  // bad value keeps all from being written.
  const fine = { ...fields.get('noticePeriod'), value: 'Four weeks' };
  // The id and value of the row take the place of those of the salary field; the rest stays as it
  // was read.
  const refused = await write([fine, { ...fields.get('salary'), id, value }]);
  expect(refused).toMatchObject({ status: 422, code: 'field_value_invalid' });
  expect((await readFields()).get('noticePeriod')?.value).toBeNull();
});

it('takes values of every type, and fields that stay as they are', async () => {
  const fields = await readFields();
  // Zero, false and an empty list are values of their own and must come back as such, not as null.
  const values = {
    occupation: 'Engineer',
    experience: 0,
    willRelocate: false,
    skills: [],
    dayRate: { amount: 500, currency: 'EUR' },
    comments: null,
    status: null,
  };
  const sent = Object.entries(values).map(([id, value]) => ({ ...fields.get(id), value }));
  expect(await write(sent)).toMatchObject({ status: 204 });
  const written = await readFields();
  for (const [id, value] of Object.entries(values)) expect(written.get(id)?.value, id).toEqual(value);
});

it('overwrites nothing that a colleague has written since the fields were read', async () => {
  const before = await readFields();
  // `basis` is the value the member saw when reading; the service compares it with what the record
  // holds by then.
  const change = (id: string, value: unknown, read = before) => {
    const field = read.get(id);
    return { ...field, basis: field?.value, value };
  };
  await write([change('comments', 'Call her in May'), change('salary', salary(165_000))]);
  // Comments were null when read and are sent as null, so this is no change, and the colleague's
  // text stays. Experience goes from null to 5.
  expect(await write([change('comments', null), change('experience', 5)])).toMatchObject({ status: 204 });
  // Experience is based on the present 5 and would be fine, but the salary is still based on null
  // while 165,000 is held. The whole request is refused, so experience stays at 5.
  const raise = [change('experience', 6, await readFields()), change('salary', salary(155_000))];
  expect(await write(raise)).toMatchObject({ status: 409, code: 'record_fields_changed' });
  const now = await readFields();
  expect(['comments', 'salary', 'experience'].map((id) => now.get(id)?.value)).toEqual([
    'Call her in May',
    salary(165_000),
    5,
  ]);
  // The same salary is taken once it is based on the value that is there.
  expect(await write([change('salary', salary(155_000), now)])).toMatchObject({ status: 204 });
});

it('writes only to the record that the fields were read from, for members who may edit', async () => {
  const fields = [{ ...(await readFields()).get('occupation'), value: 'Engineer' }];
  const viewer = add('Viewer', ids[0]);
  // A viewer gets all fields, 1 + 10 = 11, though writing is refused.
  expect((await readFields(viewer)).size).toBe(fields.length + 10);
  expect(await write(fields, viewer)).toMatchObject({ status: 403 });
  // The meeting now links to another record than the one the fields were read from, so even the
  // owner's writing is refused.
  store.update(meetings, ids[1], { externalContactId: addRecord('2') });
  expect(await write(fields)).toMatchObject({ status: 409, code: 'linked_record_changed' });
  expect((await readFields()).get('occupation')?.value).toBeNull();
});
