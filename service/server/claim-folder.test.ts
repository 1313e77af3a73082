import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { claimFolder } from './claim-folder.ts';

test('a folder belongs to one service, until that ends or is killed', async () => {
  const folder = mkdtempSync(path.join(tmpdir(), 'claim-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const script = `import { claimFolder } from ${JSON.stringify(path.resolve('service/server/claim-folder.ts'))};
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
