import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmodSync, mkdirSync, mkdtempSync, readdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { claimFolder, findFolderFault } from './claim-folder.ts';
import { Store } from './store.ts';

test('a folder belongs to one service, until that ends or is killed', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'claim-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const script = `import { claimFolder, findFolderFault } from ${JSON.stringify(path.resolve('service/server/claim-folder.ts'))};
    console.log(claimFolder(${JSON.stringify(folder)}));
    setInterval(() => {}, 1000);`;
  const other = spawn(process.execPath, ['--input-type=module', '-e', script]);
  const [answer] = await once(other.stdout, 'data');
  expect(String(answer)).toBe('true\n');
  expect(claimFolder(folder)).toBe(false);
  other.kill('SIGKILL');
  await once(other, 'exit');
  expect(claimFolder(folder)).toBe(true);
});

test('the data in a folder that was there before is closed to other users, and nothing else in it', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'claim-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  mkdirSync(path.join(folder, 'files'));
  for (const name of ['noterra.sqlite-wal', 'letter.txt']) writeFileSync(path.join(folder, name), '');
  chmodSync(folder, 0o755);
  expect(claimFolder(folder)).toBe(true);
  const store = new Store(path.join(folder, 'noterra.sqlite'));
  store.secret('session-tokens');
  const open = readdirSync(folder).filter((name) => statSync(path.join(folder, name)).mode & 0o077);
  store.close();
  expect(open).toEqual(['letter.txt']);
});

test('a folder in which nothing can be stored is named, with the setting for another one', () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'claim-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  expect(findFolderFault(path.join(folder, 'data'))).toBeUndefined();
  writeFileSync(path.join(folder, 'file'), '');
  expect(findFolderFault(path.join(folder, 'file/data'))).toMatch(/file\/data.*NOTERRA_DATA/);
});
