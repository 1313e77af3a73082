import { expect, it } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting, meetings } from './meetings.ts';

const { store, app, ask, add } = serviceInMemory();
const { meetings: calls } = endpoints.v1.teams;

/** Every route about one meeting, whichever area it belongs to. */
const routes = app.routes.filter(({ path }) => path.startsWith('/v1/') && path.includes(':meetingId'));

it('hides a deleted meeting on every route from those who may not restore it', async () => {
  const owner = add('Owner');
  const { $id } = makeMeeting(store, owner, { meeting: { status: 'completed', deletionId: 'd' } });
  const colleague = add('Contributor', owner.teamId);
  expect(routes.length).toBeGreaterThan(50);
  const open = [];
  for (const { method, path } of routes) {
    const address = path.replace(':teamId', owner.teamId).replace(':meetingId', $id).replace(/:\w+/g, 'x');
    const { status, code } = await ask(colleague, method, address, method === 'GET' ? undefined : {});
    if (status !== 404 || code !== 'meeting_not_found') open.push(`${method} ${path}: ${status} ${code}`);
  }
  expect(open).toEqual([]);
  expect(await ask(owner, 'POST', calls.restoreMeeting(owner.teamId, $id))).toMatchObject({ status: 204 });
  expect(store.get(meetings, $id)?.deletionId).toBeNull();
});
