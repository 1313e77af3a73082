/*
 * Builds a tiny interface in a temporary folder and asks the whole app for it without opening a
 * port. The tests check which addresses get the page, a file, an answer of the service or a
 * refusal. They share one app, which only reads the folder when it is made.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { appPaths } from '../../src/core/app-paths.ts';
import { serviceInMemory } from '../../tests/service-in-memory.ts';
import { createApp } from '../app.ts';
import { readInterface } from './built-interface.ts';

const folder = mkdtempSync(path.join(tmpdir(), 'interface-'));
afterAll(() => rmSync(folder, { recursive: true }));
mkdirSync(path.join(folder, 'assets'));
writeFileSync(path.join(folder, 'index.html'), 'the page');
writeFileSync(path.join(folder, 'assets/start-1234.js'), 'the code');

/**
 * The files must exist by now: `readInterface` loads them into memory here and doesn't look at the
 * folder again.
 */
const app = createApp(serviceInMemory().service, readInterface(folder));

const ask = async (address: string, headers = {}) => {
  const { status, headers: sent, body } = await app.request(`http://localhost:3001${address}`, { headers });
  return [
    status,
    sent.get('content-type'),
    sent.get('cache-control'),
    body && (await new Response(body).text()),
  ];
};

test('every screen has the page, and its code is kept by browsers', async () => {
  // `settings` is a record of further paths, so its values are listed separately.
  const { settings, ...others } = appPaths;
  for (const screen of [...Object.values(others), ...Object.values(settings)]) {
    expect(await ask(screen), screen).toEqual([200, 'text/html; charset=utf-8', 'no-cache', 'the page']);
  }
  const [status, type, kept, code] = await ask('/assets/start-1234.js');
  expect([status, type, code]).toEqual([200, 'text/javascript; charset=utf-8', 'the code']);
  // A changed file gets another name through its digest, so browsers may keep this one without
  // asking again.
  expect(kept).toContain('immutable');
  // A page in the place of code would be kept as broken code.
  expect((await ask('/assets/start-0000.js'))[0]).toBe(404);
});

test("the interface's port answers its calls, without the pages that play the world outside", async () => {
  expect((await ask('/v1/ping')).at(-1)).toBe('Pong');
  expect((await ask('/v1/teams'))[0]).toBe(401);
  expect((await ask('/v1/nothing'))[0]).toBe(404);
  // These addresses are unknown here, so they fall back to the page like any other outside
  // `/assets/`.
  for (const outside of ['/outbox', '/calendar', '/outside-application']) {
    expect((await ask(outside)).at(-1)).toBe('the page');
  }
  expect((await app.request('/outbox/call', { method: 'POST' })).status).toBe(404);
});

test('pages of other sites reach neither the interface nor the service', async () => {
  for (const address of ['/', '/v1/ping']) {
    expect((await ask(address, { origin: 'https://elsewhere.example' }))[0]).toBe(403);
    // Here the host is foreign and no origin is sent; above, it was the other way round. Either
    // alone is refused.
    expect((await app.request(`http://elsewhere.example:3001${address}`)).status).toBe(403);
  }
});
