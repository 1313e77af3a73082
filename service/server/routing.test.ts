import { expect, test } from 'vitest';
import { serviceInMemory } from '../../tests/service-in-memory.ts';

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
  const form = { 'content-type': 'multipart/form-data; boundary=x' };
  expect(await send({ ...form, 'content-length': '200000000' })).toEqual(refused);
  expect((await send({ ...form, 'content-length': '20000000' })).status).toBe(400);
});
