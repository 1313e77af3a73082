import { afterAll, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { startModels } from '../../tests/model-stand-in.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeetingType } from '../meeting-types/meeting-types.ts';
import { makeMeeting, meetingContents } from '../meetings/meetings.ts';
import { renewals } from '../meetings/renewals.ts';
import { resumeRenewals } from './renew-documents.ts';

vi.spyOn(console, 'warn').mockImplementation(() => {});
const { service, store, ask, add } = serviceInMemory();
const write = vi.fn();
const models = await startModels({ hear: () => undefined, write });
Object.assign(service.settings, models.settings);
afterAll(() => models.stop());

const owner = add('Contributor');
const template = { value: '<p>[Pay]</p>', upload: false, email: false };
const NAMES = ['Profile', 'Letter', 'Briefing'];
const type = makeMeetingType(store, owner, {
  name: 'Interview',
  documentTemplates: NAMES.map((name) => ({ ...template, name })),
});
const meeting = makeMeeting(store, owner, {
  meeting: { status: 'completed', meetingTypeId: type.$id },
  contents: { speechData: [{ speaker: '', text: 'I want 90k.', start: 0, end: 900 }] },
});
const ids = [meeting.teamId, meeting.$id] as const;
const { documents, meetingDetails, regenerateAllDocuments } = endpoints.v1.teams.meetings;
const texts = () => store.get(meetingContents, meeting.$id)?.documents.map(({ text }) => text);
const progress = async () => (await ask(owner, 'GET', meetingDetails(...ids))).data.renewal;

it('tells how far the documents are that are written anew, and that it keeps what is typed meanwhile', async () => {
  const steps: unknown[] = [];
  write.mockImplementation(async () => {
    steps.push(await progress());
    if (steps.length === 5) {
      const form = new FormData();
      form.append('file', new Blob(['By hand'], { type: 'text/plain' }), 'Letter');
      await ask(owner, 'POST', documents.uploadMeetingDocument(...ids), form);
    }
    return { pay: `${steps.length}` };
  });
  const renew = () => ask(owner, 'POST', regenerateAllDocuments(...ids));
  expect((await renew()).status).toBe(204);
  expect((await renew()).code).toBe('document_changed');
  expect(steps.slice(0, 3)).toEqual([
    { all: 3, left: NAMES },
    { all: 3, left: NAMES.slice(1) },
    { all: 3, left: NAMES.slice(2) },
  ]);
  expect(texts()).toEqual(['<p>4</p>', 'By hand', '<p>6</p>']);
  expect(await progress()).toBeUndefined();
});

it('goes on after a restart, and says why no more come', async () => {
  store.save(renewals, meeting.$id, { asked: NAMES, left: ['Briefing'] });
  write.mockReset().mockReturnValue({ pay: 'Anew' });
  resumeRenewals(service);
  await vi.waitFor(() => expect(store.get(renewals, meeting.$id)).toBeUndefined());
  expect(texts()?.at(-1)).toBe('<p>Anew</p>');

  const refuse = () => new Response('{}', { status: 401 });
  write.mockReset().mockReturnValueOnce({ pay: 'Anew' }).mockImplementation(refuse);
  expect(await ask(owner, 'POST', regenerateAllDocuments(...ids))).toMatchObject({ status: 503 });
  const message = 'The language server refuses its key. Change NOTERRA_MODEL_KEY.';
  expect(await progress()).toMatchObject({ left: NAMES.slice(1), failure: { message } });
});

it('keeps what is written where a model finds nothing to fill in', async () => {
  const before = texts();
  write.mockReset().mockReturnValue({ pay: { is_known: false, text: null } });
  const isDraft = [false, true];
  const calls = isDraft.map((is) => [
    documents.regenerateNewMeetingDocument(...ids, 'Profile'),
    { isDraft: is },
  ]);
  for (const [address, body] of [[regenerateAllDocuments(...ids)], ...calls] as [string, object?][]) {
    expect(await ask(owner, 'POST', address, body)).toMatchObject({ status: 422, code: 'model_refused' });
  }
  expect(texts()).toEqual(before);
});
