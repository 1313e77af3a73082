/*
 * Sends requests to a service kept in memory and checks what it answers about persons, their
 * fields and their documents. Persons and field lists are mostly written straight into the store,
 * which skips the checks on requests, so a test can start from values that no request could enter.
 * Anna, a Viewer, then reads and changes them through the endpoints, and what she reads back shows
 * what was saved. The store is created once for all tests, and a new team before each one keeps
 * their persons apart.
 */
import { beforeEach, expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { type FieldValidation, newField, type PersonField } from '../../src/people/field-types.ts';
import type { Person } from '../../src/people/persons.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import type { Member } from '../teams/make-team.ts';
import { saveFields } from './person-fields.ts';
import { changePerson, makePerson } from './persons.ts';

const { store, stored, ask, add } = serviceInMemory();
const paths = endpoints.v1.teams;

let anna: Member;
let teamId: string;

beforeEach(() => {
  anna = add('Viewer');
  teamId = anna.teamId;
});

/**
 * Gives a whole field from its key and the few rules a test cares about; by default it is a text
 * that may be empty. What stands in `more` comes last, so it can set a value or hide the field.
 */
const toField = (
  key: string,
  validation: Partial<FieldValidation>,
  more: Partial<PersonField> = {},
): PersonField => ({
  ...newField({ key, label: key, prompt: '', validation: { type: 'text', nullable: true, ...validation } }),
  ...more,
});

const read = async (personId: string): Promise<Person> =>
  (await ask(anna, 'GET', paths.getPersonById(teamId, personId))).data;

it('finds persons by name, address and number, sorts them and pages through them', async () => {
  const at = (value: string) => ({ value, type: 'work' });
  // Different times settle the order without a hint, latest change first: Joanna, Anna, Zoë, then
  // the person without a name.
  const daysAgo = (days: number) => ({ $updatedAt: new Date(Date.now() - days * 86_400_000).toISOString() });
  const addPerson = (firstName: string, lastName: string, more: Partial<Parameters<typeof makePerson>[2]>) =>
    makePerson(store, teamId, { firstName, lastName, ...more });
  const zoe = addPerson('Zoë', 'Ångström', {
    tags: ['candidate'],
    emails: [at('zoe@ice.example')],
    ...daysAgo(3),
  });
  addPerson('Joanna', 'O’Hart', { tags: ['client'], phoneNumbers: [at('+49 171 5550199')], ...daysAgo(1) });
  addPerson('Anna', 'Berg', { tags: ['client', 'contact'], emails: [at('Berg@Ice.example')], ...daysAgo(2) });
  makePerson(store, teamId, { emails: [at('max@nowhere.example')], ...daysAgo(4) });
  // This Anna belongs to another team, so she must not turn up, not even for the hint ANNA.
  makePerson(store, add('Owner').teamId, { firstName: 'Anna', lastName: 'Elsewhere' });

  const cases: [string, string[]][] = [
    ['', ['Joanna', 'Anna', 'Zoë', '']],
    ['hint=ANNA', ['Anna', 'Joanna']],
    ['hint=angstrom%20zoe', ['Zoë']],
    ['hint=ice.example&orderBy=ALPHABETICAL_DESC', ['Zoë', 'Anna']],
    ['hint=(0171)%20555-01', ['Joanna']],
    ['hint=%2B49%20171', ['Joanna']],
    ["hint=O'Hart", ['Joanna']],
    ['hint=ohart%20joanna', ['Joanna']],
    [`hint=${'q%20'.repeat(3000)}`, []],
    ['hint=nobody', []],
    ['hint=%20&tag=client&orderBy=UPDATED_AT_ASC', ['Anna', 'Joanna']],
    // All but one ticked: only those who have nothing else are missing, not those without a type.
    ['tag=client&tag=candidate', ['Joanna', 'Anna', 'Zoë', '']],
    ['tag=candidate&tag=contact', ['Anna', 'Zoë', '']],
    ['tag=candidate&tag=client&tag=contact', ['Joanna', 'Anna', 'Zoë', '']],
    ['orderBy=ALPHABETICAL_ASC', ['Anna', 'Joanna', '', 'Zoë']],
    [`personIds=${zoe.$id}&limit=1`, ['Zoë']],
  ];
  for (const [query, names] of cases) {
    const whole = await ask(anna, 'GET', `${paths.getPersons(teamId)}${query}`);
    expect(
      whole.data.items.map((person: Person) => person.firstName),
      query,
    ).toEqual(names);
    const seen: string[] = [];
    // Walks the same list in pages of one. An empty cursor asks for the first page, and null ends
    // the walk, after a single request where nobody is found. The total must stay the same on each
    // page, since it doesn't count from the cursor on.
    for (let cursor = ''; cursor !== null; ) {
      const { data } = await ask(anna, 'GET', `${paths.getPersons(teamId)}limit=1&${query}&cursor=${cursor}`);
      expect(data.total).toBe(names.length);
      seen.push(...data.items.map((person: Person) => person.firstName));
      cursor = data.next;
    }
    expect(seen, `${query}, one by one`).toEqual(names);
  }
});

it('ends a page earlier where much is known of people, and goes on from there', async () => {
  saveFields(store, teamId, [toField('notes', {})]);
  // Entered through the store, as a request may carry only 10,000 characters in a value. With a
  // limit of 1000, the number of persons can't end the page; the size does, after two persons with
  // 1.4 million characters each.
  for (const firstName of ['Ada', 'Ben', 'Cleo'])
    makePerson(store, teamId, { firstName, values: { notes: 'x'.repeat(1_400_000) } });
  const pages: string[][] = [];
  for (let cursor = ''; cursor !== null; ) {
    const query = `orderBy=ALPHABETICAL_ASC&limit=1000&cursor=${cursor}`;
    const { data } = await ask(anna, 'GET', `${paths.getPersons(teamId)}${query}`);
    pages.push(data.items.map((person: Person) => person.firstName));
    cursor = data.next;
  }
  expect(pages).toEqual([['Ada', 'Ben'], ['Cleo']]);
});

it('changes what a request carries, within the rules, and shows other teams nobody', async () => {
  saveFields(store, teamId, [
    toField('city', { max: 5 }),
    toField('since', { type: 'date' }),
    toField('secret', {}, { hidden: true }),
    toField('old', {}, { disabled: true }),
  ]);
  const emails = [{ value: 'ada@x.example', type: 'work' }];
  // The city has 14 characters where its field allows 5, and the secret belongs to a hidden field.
  // Neither could be entered by request.
  const values = { city: 'Constantinople', secret: 'kept' };
  const { $id } = makePerson(store, teamId, { firstName: 'Ada', lastName: 'Byron', emails, values });
  const path = paths.updatePersonMeta(teamId, $id);
  const before = await read($id);
  expect(before.fields?.map(({ key, value }) => [key, value])).toEqual([
    ['city', 'Constantinople'],
    ['since', ''],
  ]);

  // A value older than its field's rule doesn't block changes to others.
  expect((await ask(anna, 'PUT', path, { ...before, lastName: 'King' })).status).toBe(204);
  expect((await ask(anna, 'PUT', path, { tags: ['client'] })).status).toBe(204);
  expect(await read($id)).toMatchObject({ firstName: 'Ada', lastName: 'King', tags: ['client'], emails });
  const endless = { lastName: 'x'.repeat(101) };
  expect((await ask(anna, 'PUT', path, endless)).status).toBe(400);
  // Names of linked records may be longer.
  changePerson(store, $id, () => endless);
  expect((await ask(anna, 'PUT', path, { ...endless, firstName: 'Augusta' })).status).toBe(204);

  const six = Array.from({ length: 6 }, (_, index) => ({ value: `+1617555010${index}`, type: 'home' }));
  // Sends the field whole, as the interface does after reading it; the service uses only its key
  // and value.
  const patch = (key: string, value: string) =>
    ask(anna, 'PATCH', paths.updatePersonField(teamId, $id), { fields: [toField(key, {}, { value })] });
  expect((await ask(anna, 'PUT', path, { phoneNumbers: six })).status).toBe(400);
  expect((await ask(anna, 'PUT', path, { fields: [{ key: 'city', value: 'London' }] })).status).toBe(400);
  expect((await patch('since', 'soon')).status).toBe(400);
  // PATCH checks a value even if it is the present one, unlike PUT: the date is still empty here,
  // and sending it empty is refused.
  expect((await patch('since', '')).status).toBe(400);
  // A hidden field is answered like one that doesn't exist.
  expect((await patch('secret', 'told')).status).toBe(404);
  expect((await patch('city', 'Bath')).status).toBe(204);
  expect((await read($id)).fields?.[0]?.value).toBe('Bath');

  const stranger = add('Owner');
  // The stranger may ask about their own team, so it is the person's team that doesn't fit the
  // path. The PUT below names Anna's team instead, where the stranger is no member.
  const strange = await ask(stranger, 'GET', paths.getPersonById(stranger.teamId, $id));
  expect(strange).toMatchObject({ status: 404, code: 'person_not_found' });
  expect((await ask(stranger, 'PUT', path, { firstName: 'Eve' })).status).toBe(404);
});

it('keeps only choices that a dropdown offers, or that the person had before', async () => {
  // Labels differ from values (NOW and now), so a check that compared labels would fail below.
  const options = ['now', 'later'].map((value) => ({ key: value, label: value.toUpperCase(), value }));
  saveFields(store, teamId, [
    toField('one', { type: 'picklist', options }),
    toField('some', { type: 'multiSelectPicklist', options }),
    toField('words', { type: 'multiText' }),
  ]);
  const { $id } = makePerson(store, teamId, { values: { one: 'once', some: '["once"]' } });
  // The order matters, as all cases change the same person. "once" is no option and passes only
  // while it is the present value, so it has to come before "later" replaces it. In a list each
  // choice counts: "never" spoils ["once","never"] although "once" may stay. Lists must hold
  // texts, not objects.
  const cases: [key: string, value: string, status: number][] = [
    ['one', 'never', 400],
    ['one', 'once', 204],
    ['one', 'later', 204],
    ['some', '["once","never"]', 400],
    ['some', '[{"value":"now"}]', 400],
    ['some', '["once","now"]', 204],
    ['words', '[{"word":"a"}]', 400],
    ['words', '["a"]', 204],
  ];
  for (const [key, value, status] of cases) {
    const fields = [toField(key, {}, { value })];
    const answer = await ask(anna, 'PATCH', paths.updatePersonField(teamId, $id), { fields });
    expect(answer.status, `${key} ${value}`).toBe(status);
  }
});

it('keeps documents that were uploaded, under their own ids', async () => {
  saveFields(store, teamId, [
    toField('cv', { type: 'file' }),
    toField('id', { type: 'file', nullable: false }),
  ]);
  const { $id } = makePerson(store, teamId, {});
  // Goes the way of an upload: asks for an address, puts the file there, then reports it under the
  // id received. Filling `stored` stands for sending the file to storage; without a size nothing
  // arrives, and the report must fail.
  const upload = async (fieldKey: string, filename: string, size?: number) => {
    const address = `${paths.getUploadUrl(teamId, $id, fieldKey)}filename=${encodeURIComponent(filename)}`;
    const { referenceId, fileUrl } = (await ask(anna, 'GET', address)).content;
    const file = new URL(fileUrl).pathname.slice(1);
    // The file's name is kept for display only and must not become part of its place in storage.
    expect(file).not.toContain('passwd');
    if (size) stored.set(file, Buffer.alloc(size));
    return ask(anna, 'POST', paths.setFile(teamId, $id, fieldKey), { $id: referenceId, filename });
  };
  expect((await upload('cv', 'missing.pdf')).code).toBe('document_not_uploaded');
  expect((await upload('cv', 'big.pdf', 25 * 1024 * 1024 + 1)).code).toBe('document_too_large');
  expect((await upload('cv', 'first.pdf', 5)).status).toBe(204);
  expect((await upload('cv', '../../etc/passwd', 5)).status).toBe(204);
  expect((await upload('id', 'passport.pdf', 5)).status).toBe(204);
  const names = async () => (await read($id)).fields?.map(({ value }) => value && JSON.parse(value).fileName);
  expect(await names()).toEqual(['../../etc/passwd', 'passport.pdf']);
  // Of the four files that arrived, the one too large and the replaced first.pdf are gone from
  // storage.
  expect(stored.size).toBe(2);

  const file = (key: string) => paths.getFileUrl(teamId, $id, key);
  expect((await ask(anna, 'GET', file('cv'))).data.url).toContain('https://storage.example/persons/');
  // A field that isn't nullable can't lose its document, while the next line may empty the other.
  expect((await ask(anna, 'DELETE', file('id'))).status).toBe(400);
  expect((await ask(anna, 'DELETE', file('cv'))).status).toBe(204);
  expect((await ask(anna, 'GET', file('cv'))).status).toBe(404);
  expect(await names()).toEqual(['', 'passport.pdf']);
  expect(stored.size).toBe(1);
});

it('lets only an owner change the list of fields', async () => {
  const owner = add('Owner', teamId);
  // Anna reads the list although she can't change it. It stands in `content`, since this answer
  // has no "data" around it.
  const list = async () => (await ask(anna, 'GET', paths.getFields(teamId))).content.fields as PersonField[];
  const set = (member: Member, fields: PersonField[]) => ask(member, 'POST', paths.setFields(teamId), fields);
  expect((await set(anna, [])).status).toBe(403);
  expect((await set(owner, [toField('a', {}), toField('b', {})])).status).toBe(204);
  const [first, second] = await list();
  expect(first?.$id).toMatch(/^\w{24}$/);
  // Two fields with the key "b" would share their values, so the list is refused as a whole.
  expect((await set(owner, [second!, toField('b', {})])).code).toBe('person_field_exists');
  await set(owner, [{ ...second!, lock: true }]);
  // The list sent replaces the old one, so "a" is gone, while "b" keeps the id it came with.
  expect(await list()).toEqual([{ ...second, lock: true }]);
});
