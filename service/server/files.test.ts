import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { expect, test } from 'vitest';
import { Files, isStorageAway, savedAs } from './files.ts';
import { readSettings } from './settings.ts';

test('a name that was cut within a character still names a file', () => {
  expect(savedAs('Plan 🎉'.slice(0, 6))).toBe("attachment; filename*=UTF-8''Plan");
});

test('storage that dies within an answer is away, and not the file unreadable', async () => {
  const storage = createServer((request, answer) => {
    answer.writeHead(200, { 'content-length': 1000, etag: '"1"' });
    if (request.method === 'HEAD') answer.end();
    else answer.write('RIFF', () => answer.destroy());
  }).listen(0, '127.0.0.1');
  await once(storage, 'listening');
  const { port: blobPort } = storage.address() as AddressInfo;
  const files = new Files({ ...readSettings({}), blobPort }, 'a2V5');
  const failure = await files.read('talk').catch((error) => error);
  storage.close();
  expect(isStorageAway(failure)).toBe(true);
});
