import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from '../meetings/meetings.ts';

const { store, stored, ask, add } = serviceInMemory();
const { finishMeeting, sources } = endpoints.v1.teams.meetings;

it('ends a meeting once, and takes only sound that was recorded before', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  const address = sources.getUploadSourceUrl(teamId, $id, 'local', true);
  expect((await ask(anna, 'GET', address)).data).toContain(`recordings/${$id}/local`);
  // The second request is that of someone whose first answer was lost.
  for (const _ of [1, 2]) expect((await ask(anna, 'POST', finishMeeting(teamId, $id))).status).toBe(204);
  expect(store.get(meetings, $id)?.status).toBe('pending');
  expect(await ask(anna, 'GET', address)).toMatchObject({ status: 409, code: 'meeting_not_live' });
  const lateSound = sources.getUploadSourceUrl(teamId, $id, 'local', false);
  expect((await ask(anna, 'GET', lateSound)).data).toContain(`recordings/${$id}/local`);
  const lateFile = sources.getUploadSourceUrl(teamId, $id, 'upload', false);
  expect((await ask(anna, 'GET', lateFile)).status).toBe(409);
});

it('does not end a meeting with a file that is no recording', async () => {
  const anna = add('Contributor');
  const { $id, teamId } = makeMeeting(store, anna);
  stored.set(`recordings/${$id}/upload`, Buffer.from('no recording'));
  const finish = () => ask(anna, 'POST', finishMeeting(teamId, $id));
  expect(await finish()).toMatchObject({ status: 422, code: 'recording_unreadable' });
  expect(store.get(meetings, $id)?.status).toBe('created');
  expect((await finish()).status).toBe(204);
});
