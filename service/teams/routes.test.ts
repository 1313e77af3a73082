import { expect, test } from 'vitest';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { makeMeeting } from '../meetings/meetings.ts';

const PNG = Buffer.concat([Buffer.from('89504e470d0a1a0a', 'hex'), Buffer.alloc(3_000_000)]);

test("members choose their own bot's picture, and only the owner the team's", async () => {
  const { ask, add, app, store } = serviceInMemory();
  const owner = add('Owner');
  const admin = add('Admin', owner.teamId);
  const path = `/v1/teams/${owner.teamId}/banner`;
  const send = async (member: typeof owner, scope: string, picture: BlobPart = PNG) => {
    const form = new FormData();
    form.set('banner', new Blob([picture]), 'picture');
    form.set('scope', scope);
    return (await ask(member, 'PUT', path, form)).status;
  };
  const read = async (member: typeof owner, query = '') => {
    const headers = { 'x-access-token': (await member.signIn()).access };
    return (await (await app.request(path + query, { headers })).arrayBuffer()).byteLength;
  };

  expect(await send(admin, 'account')).toBe(204);
  expect(await send(admin, 'team')).toBe(403);
  expect(await send(admin, 'account', 'no picture')).toBe(400);
  expect(await read(admin)).toBe(PNG.length);
  expect([await read(admin, '?scope=team'), await read(owner)]).toEqual([0, 0]);
  expect(await send(owner, 'team', PNG.subarray(0, 100))).toBe(204);
  expect(await read(admin, '?scope=team')).toBe(100);
  // In a call, the team's picture stands in for a missing one.
  const shown = [admin, owner].map(async (member) => {
    const { $id } = makeMeeting(store, member, {});
    return (await (await app.request(`/calendar/bot-picture/${$id}`)).arrayBuffer()).byteLength;
  });
  expect(await Promise.all(shown)).toEqual([PNG.length, 100]);
});
