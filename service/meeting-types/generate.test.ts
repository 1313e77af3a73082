import { expect, test } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { MeetingType } from '../../src/meeting-types/meeting-types.ts';
import { makePdf } from '../../tests/make-pdf.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { contentLibraries } from './content-library.ts';
import { meetingTypes } from './meeting-types.ts';

const { store, app, ask, add } = serviceInMemory();
const { functions, generateScript } = endpoints.v1.teams.meetingTypes;
const { generateDocumentTemplate } = endpoints.v2.teams.meetingTypes;
const library = endpoints.v1.teams.trainingData;

const DRAFT = { name: 'Screening', scope: 'account', status: 'draft' };

const JOB = `Backend Engineer

Your tasks:
- Build payment services
- Lead a team of four

Requirements:
- 5 years of Go`;

const upload = (content: BlobPart, name: string, fields: Record<string, string> = {}) => {
  const form = new FormData();
  form.append('file', new File([content], name));
  for (const [key, value] of Object.entries(fields)) form.append(key, value);
  return form;
};

test('a type made from the content library holds its questions and templates', async () => {
  const anna = add('Admin');
  const { teamId } = anna;
  const questions = Array.from({ length: 20 }, (_, index) => `Why <${index}>? ${'&'.repeat(3000)}`);
  const documentTemplates = [{ name: 'Thanks', value: '<p>Hi [Name]</p>' }];
  const contents = { questions, documentTemplates: documentTemplates.map((one) => ({ id: 'x', ...one })) };
  expect((await ask(anna, 'POST', library.createTrainingData(teamId), contents)).status).toBe(200);
  expect((await ask(anna, 'POST', library.createTrainingData(teamId), contents)).code).toBe(
    'content_library_exists',
  );
  const [{ $id: trainingDataId }] = (await ask(anna, 'GET', library.getTrainingDataList(teamId))).data;
  const path = functions.generateMeetingTypeFromTrainingData(teamId);
  const { data } = await ask(anna, 'POST', path, { ...DRAFT, trainingDataId });
  const type: MeetingType = store.get(meetingTypes, data)!;
  expect(type).toMatchObject({ ...DRAFT, documentTemplates });

  const script = type.script!.pages.join('');
  for (const index of questions.keys()) expect(script).toContain(`Why &lt;${index}&gt;?`);
  expect(Math.max(...type.script!.pages.map(({ length }) => length))).toBeLessThanOrEqual(8192);
  const prompts = type.noteTemplate!.categories.map(({ prompt }) => prompt.length);
  expect(Math.max(...prompts)).toBeLessThanOrEqual(6000);
});

test('the library is the matter of those who change the team’s types, and has its limits', async () => {
  const anna = add('Admin');
  const { teamId } = anna;
  const save = (member: typeof anna, contents: object) =>
    ask(member, 'POST', library.createTrainingData(teamId), {
      questions: [],
      documentTemplates: [],
      ...contents,
    });
  const template = (name: string) => ({ name, value: '<p>x</p>' });
  const refused: [typeof anna, object, number][] = [
    [add('Contributor', teamId), {}, 403],
    [anna, { questions: Array(21).fill('Why?') }, 400],
    [anna, { documentTemplates: ['a', 'b', 'c', 'd'].map(template) }, 400],
    [anna, { documentTemplates: ['a', 'a'].map(template) }, 400],
    [anna, { documentTemplates: [template('x'.repeat(256))] }, 400],
  ];
  for (const [member, contents, status] of refused) {
    expect((await save(member, contents)).status, JSON.stringify(contents).slice(0, 60)).toBe(status);
  }
  expect(store.find(contentLibraries, { teamId })).toEqual([]);
});

test('a type made from a job description asks about that job', async () => {
  const anna = add('Contributor');
  const path = functions.generateMeetingTypeFromJobDescription(anna.teamId);
  const { data } = await ask(anna, 'POST', path, upload(JOB, 'job.txt', DRAFT));
  const { script, noteTemplate, createdBy } = store.get(meetingTypes, data)!;
  expect(createdBy).toBe(anna.accountId);
  for (const words of ['Backend Engineer', 'Build payment services', '5 years of Go']) {
    expect(script!.pages.join('')).toContain(words);
  }
  expect(noteTemplate!.categories.map(({ name }) => name)).toContain('Requirements');

  const other = { ...DRAFT, name: 'Other' };
  const refusals: [FormData, string][] = [
    [upload('Milk, eggs', 'list.txt', other), 'no_job_in_file'],
    [upload(makePdf(), 'scan.pdf', other), 'file_is_scan'],
    [upload(new Uint8Array([0x89, 0x50, 0x4e, 0x47]), 'job.pdf', other), 'file_is_picture'],
    [upload(new Uint8Array(25 * 1024 * 1024 + 1), 'job.txt', other), 'file_too_large'],
    [upload(JOB, 'job.txt', DRAFT), 'validateMeetingType_duplicate_name'],
  ];
  for (const [form, code] of refusals) expect((await ask(anna, 'POST', path, form)).code).toBe(code);
  expect(store.find(meetingTypes, { teamId: anna.teamId })).toHaveLength(1);
});

test('a request that nobody waits for makes no type', async () => {
  const anna = add('Contributor');
  const given = new AbortController();
  const { access } = await anna.signIn();
  const answer = app.request(functions.generateMeetingTypeFromJobDescription(anna.teamId), {
    method: 'POST',
    headers: { 'x-access-token': access },
    body: upload(JOB, 'job.txt', DRAFT),
    signal: given.signal,
  });
  given.abort();
  await answer;
  expect(store.find(meetingTypes, { teamId: anna.teamId })).toEqual([]);
});

test('an uploaded letter becomes a template with a name that can be saved', async () => {
  const anna = add('Admin');
  const file = upload(makePdf({ text: 'Dear Ada, thank you for your time.' }), 'Dank-e schön.v2.pdf');
  const { data } = await ask(anna, 'POST', functions.generateDocumentTemplateFromPDF(anna.teamId), file);
  expect(data.name).toBe('Dank e schon v2');
  expect(data.value).toMatch(/delete this line\]<\/p><p>Dear Ada, thank you for your time\.<\/p>$/);
});

test('prompts give a script and a template, or a reason', async () => {
  const anna = add('Contributor');
  const write = (path: string, prompt: string) => ask(anna, 'POST', path, { prompt });
  const script = generateScript(anna.teamId);
  const template = generateDocumentTemplate(anna.teamId);
  expect((await write(script, 'Interview a nurse')).data.script).toContain('<h3>');
  expect((await write(template, 'Thank you email')).data.template).toContain('[Next steps]');
  expect((await write(script, 'Interview, no small talk')).code).toBe('prompt_forbids');
  expect((await write(template, 'Profile without names')).code).toBe('prompt_forbids');
  expect((await write(script, 'x'.repeat(4097))).status).toBe(400);
  expect((await ask(add('Viewer', anna.teamId), 'POST', script, { prompt: 'Interview' })).status).toBe(403);
});
