import { expect, test, vi } from 'vitest';
import { endpoints } from '../../src/core/api/endpoints.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { createApp } from '../app.ts';
import { meetings } from '../meetings/meetings.ts';
import type { Member } from '../teams/make-team.ts';
import { memberships, roles } from './records.ts';
import { endSessions } from './sessions.ts';

test('only the names of this machine are served', async () => {
  const { app } = serviceInMemory();
  const statusAt = async (host: string) => (await app.request(`http://${host}:5000/outbox`)).status;
  expect(await statusAt('localhost')).toBe(200);
  expect(await statusAt('127.0.0.1')).toBe(200);
  expect(await statusAt('noterra.elsewhere.example')).toBe(403);
  expect(await statusAt('localhost.elsewhere.example')).toBe(403);
});

test('what is too large is refused before it is read, and before anybody is asked for a session', async () => {
  const { app } = serviceInMemory();
  const send = async (headers: Record<string, string>) => {
    const request = new Request('http://localhost/v1/sessions/email-session', {
      method: 'POST',
      headers,
      body: '{}',
    });
    const { status } = await app.request(request);
    return { status, isRead: request.bodyUsed };
  };
  const refused = { status: 413, isRead: false };
  expect(await send({ 'content-length': '200000000' })).toEqual(refused);
  expect(await send({ 'transfer-encoding': 'chunked' })).toEqual(refused);
  // Strangers send no files.
  const form = { 'content-type': 'multipart/form-data; boundary=x' };
  expect(await send({ ...form, 'content-length': '20000000' })).toEqual(refused);
  expect((await send({ ...form, 'content-length': '200' })).status).toBe(400);
});

test('a change is refused that arrives after its sender was removed or signed out', async () => {
  const { service, app, add } = serviceInMemory();
  const owner = add('Owner');
  const role = service.store.first(roles, { teamId: owner.teamId, name: 'Viewer' })!.$id;
  const invite = async (who: Member, lose: () => void) => {
    const email = `accomplice@${who.name.toLowerCase()}.example`;
    const members = [{ email, roleId: role, name: 'Accomplice' }];
    const body = JSON.stringify({ members, redirectUrl: 'http://localhost:3001/login' });
    const sent = new TransformStream<Uint8Array, Uint8Array>();
    const writer = sent.writable.getWriter();
    const answer = app.request(endpoints.v1.teams.addTeamMember(owner.teamId), {
      method: 'POST',
      headers: { 'x-access-token': (await who.signIn()).access, 'content-type': 'application/json' },
      body: sent.readable,
      duplex: 'half',
    } as RequestInit);
    await writer.write(Buffer.from(body.slice(0, 9)));
    lose();
    await writer.write(Buffer.from(body.slice(9)));
    await writer.close();
    return (await answer).status;
  };
  const removed = add('Admin', owner.teamId);
  const { $id } = service.store.first(memberships, { accountId: removed.accountId })!;
  expect(await invite(removed, () => service.store.remove(memberships, $id))).toBe(404);
  expect(await invite(owner, () => endSessions(service.store, owner.accountId))).toBe(401);
  expect(await invite(owner, () => {})).toBeLessThan(300);
});

test('what calls itself a form is read as nothing else, however long it may be', async () => {
  const { app, add } = serviceInMemory();
  const owner = add('Owner');
  const { access } = await owner.signIn();
  const body = JSON.stringify({ description: 'Intake' });
  const create = async (contentType: string) => {
    const headers = { 'x-access-token': access, 'content-type': contentType };
    const path = endpoints.v1.teams.createMeeting(owner.teamId);
    return (await app.request(path, { method: 'POST', headers, body })).status;
  };
  expect(await create('multipart/form-data; boundary=x')).toBe(400);
  expect(await create('application/json')).toBeLessThan(300);
});

test('answers stay out of caches, and only the interface shows some of the pages within its own', async () => {
  const { service, app } = serviceInMemory();
  const page = await app.request('/outbox');
  expect(page.headers.get('cache-control')).toBe('no-store');
  expect(page.headers.get('content-security-policy')).toMatch(/^frame-ancestors http:\/\/localhost:3001 /);
  const shown = createApp(service, () => new Response('page'));
  const policy = (await shown.request('/login')).headers.get('content-security-policy');
  expect(policy).toBe("frame-ancestors 'none'");
});

test('a page of another site can have nothing done, not even a sign-in tried', async () => {
  const { app } = serviceInMemory();
  const signInFrom = async (origin: string) => {
    const body = JSON.stringify({ email: 'anna@team.example', password: 'guess' });
    const request = { method: 'POST', headers: { origin }, body };
    return (await app.request(endpoints.v1.session.createEmailSession, request)).status;
  };
  expect(await signInFrom('http://localhost:3001')).toBe(401);
  expect(await signInFrom('file://')).toBe(401);
  expect(await signInFrom('https://elsewhere.example')).toBe(403);
  expect(await signInFrom('null')).toBe(403);
});

test('lists that are endless are refused before each entry is checked', async () => {
  const { ask, add } = serviceInMemory();
  const owner = add('Owner');
  const save = async (length: number) => {
    const body = { datasources: Array.from({ length }, () => 1) };
    return (await ask(owner, 'POST', endpoints.v1.teams.createSharablePage(owner.teamId), body)).content;
  };
  expect((await save(3)).message).toContain('datasources');
  expect((await save(30_000)).message).not.toContain('datasources');
});

test('nothing is replaced that was changed after it was read', async () => {
  const { app, add } = serviceInMemory();
  const owner = add('Owner');
  const { access } = await owner.signIn();
  const path = endpoints.v1.teams.setVocabularyList(owner.teamId);
  const request = async (method: string, terms?: string[], known?: string, isCutOff = false) => {
    const headers = { 'x-access-token': access, ...(known !== undefined && { 'x-latest-change': known }) };
    const body = terms && JSON.stringify(terms.map((term) => ({ term })));
    const lostLine = { body: new ReadableStream(), duplex: 'half' };
    const answer = await app.request(path, { method, headers, body, ...(isCutOff && lostLine) });
    return { status: answer.status, known: answer.headers.get('x-latest-change')! };
  };
  const { known } = await request('GET');
  // One that never arrives as a whole holds up nobody.
  void request('PUT', [], known, true);
  // Both at once, made from the same list.
  const sent = await Promise.all([request('PUT', ['a'], known), request('PUT', ['b'], known)]);
  // Either may come first.
  const [saved, refused] = sent.toSorted((a, b) => a.status - b.status);
  expect([saved?.status, refused?.status]).toEqual([204, 412]);
  expect((await request('PUT', ['a', 'b'], refused?.known)).status).toBe(204);
  expect((await request('PUT', ['c'])).status).toBe(204);
  expect((await request('PUT', ['d'], refused?.known)).status).toBe(412);
});

test('a change is answered once it lasts, since its sender forgets it then', async () => {
  const { store, ask, add } = serviceInMemory();
  const owner = add('Owner');
  const path = endpoints.v1.teams.createMeeting(owner.teamId);
  const { promise: isWritten, resolve: write } = Promise.withResolvers<void>();
  const lasts = vi.spyOn(store, 'lasts').mockReturnValueOnce(isWritten);
  const answered = vi.fn();
  const answer = ask(owner, 'POST', path, { description: 'Intake' }).finally(answered);
  await vi.waitFor(() => expect(lasts).toHaveBeenCalled());
  expect(store.find(meetings, { teamId: owner.teamId })).toHaveLength(1);
  await new Promise(setImmediate);
  expect(answered).not.toHaveBeenCalled();
  write();
  expect((await answer).status).toBe(200);
});
