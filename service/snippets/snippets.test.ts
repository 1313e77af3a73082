import { beforeEach, expect, it, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import type { RecordingSnippet } from '../../src/meetings/meeting.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';
import { recordings } from '../recordings/recordings.ts';
import { BROUGHT_TALK, readTalk } from '../recordings/sample-talk.ts';
import type { Member } from '../teams/make-team.ts';
import { resumeCutting } from './snippets.ts';

const { service, store, stored, ask, add } = serviceInMemory();
const { snippets: calls } = endpoints.v1.teams.meetings;
const talk = readTalk(BROUGHT_TALK);

let owner: Member;
let ids: [teamId: string, meetingId: string];

beforeEach(() => {
  owner = add('Contributor');
  const { $id } = makeMeeting(store, owner, { meeting: { status: 'completed' } });
  ids = [owner.teamId, $id];
  stored.set(`recordings/${$id}/finished`, talk);
  const name = `recordings/${$id}/finished`;
  store.insert(recordings, { $id, name, contentType: 'audio/webm', duration: 157.4 });
});

const cut = (more: object = {}, member = owner) =>
  ask(member, 'POST', calls.createRecordingSnippet(...ids), { title: 'Best', start: 42, end: 50, ...more });

const listed = () => store.get(meetings, ids[1])?.recordingSnippets ?? [];

async function makeSnippet(): Promise<RecordingSnippet> {
  expect(await cut()).toMatchObject({ status: 201, data: { status: 'processing', mediaType: 'audio' } });
  await vi.waitFor(() => expect(listed()).toMatchObject([{ status: 'completed' }]));
  return listed()[0]!;
}

it('cuts a snippet, hands it out and deletes it with its file', async () => {
  const { $id } = await makeSnippet();
  const name = `snippets/${ids[1]}/${$id}`;
  expect(stored.get(name)?.length).toBeLessThan(talk.length / 10);
  const { data } = await ask(owner, 'GET', calls.getRecordingSnippetUrl(...ids, $id));
  expect(data).toContain(name);
  expect(await ask(owner, 'DELETE', calls.deleteSnippet(...ids, $id))).toMatchObject({ status: 204 });
  expect([listed(), stored.has(name)]).toEqual([[], false]);
  expect(await ask(owner, 'DELETE', calls.deleteSnippet(...ids, $id))).toMatchObject({ status: 404 });
});

it.each([
  ['no end after its start', { start: 50 }],
  ['a start before the recording', { start: -1 }],
  ['an end after the recording', { end: 159 }],
  ['half a second', { end: 50.5 }],
  ['a blank name', { title: ' ' }],
  ['a long name', { title: 'a'.repeat(51) }],
])('refuses %s', async (_, more) => {
  expect(await cut(more)).toMatchObject({ status: 400 });
  expect(listed()).toEqual([]);
});

it('cuts nothing for those who may not edit, and nothing of a private meeting', async () => {
  expect(await cut({}, add('Viewer', ids[0]))).toMatchObject({ status: 403 });
  store.update(meetings, ids[1], { private: true });
  expect(await cut()).toMatchObject({ status: 409, code: 'meeting_private' });
});

it('says that a snippet failed, and goes on with one that a stop interrupted', async () => {
  const file = `recordings/${ids[1]}/finished`;
  stored.set(file, Buffer.from('no recording'));
  vi.spyOn(console, 'error').mockImplementationOnce(() => {});
  await cut();
  await vi.waitFor(() => expect(listed()).toMatchObject([{ status: 'failed' }]));

  stored.set(file, talk);
  // The cutting never ends, as when the service is stopped.
  const upload = vi.spyOn(service.files, 'upload').mockReturnValueOnce(new Promise(() => {}));
  await cut();
  await vi.waitFor(() => expect(upload).toHaveBeenCalled());
  resumeCutting(service);
  await vi.waitFor(() => expect(listed()).toMatchObject([{ status: 'failed' }, { status: 'completed' }]));
});
