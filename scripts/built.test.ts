import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import { isBuiltFrom, keepBuild, keepMark, markOfSources } from './built.ts';

test('the interface is built anew for whatever changes it, and for nothing else', () => {
  const root = mkdtempSync(path.join(tmpdir(), 'built-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  onTestFinished(() => void vi.unstubAllEnvs());
  for (const folder of ['src/ui', 'service', 'dist']) mkdirSync(path.join(root, folder), { recursive: true });
  const write = (file: string, text: string) => writeFileSync(path.join(root, file), text);
  const dist = path.join(root, 'dist');
  write('src/ui/button.tsx', 'one');

  const isBuilt = () => isBuiltFrom(markOfSources(root), dist);
  expect(isBuilt()).toBe(false);
  const changes = [
    () => write('src/ui/button.tsx', 'three'),
    () => write('src/ui/field.tsx', ''),
    () => rmSync(path.join(root, 'src/ui/field.tsx')),
    () => write('package-lock.json', '{}'),
    () => write('.env.local', 'VITE_REFERRALS=on'),
    () => vi.stubEnv('VITE_REFERRALS', 'on'),
  ];
  for (const change of changes) {
    keepMark(markOfSources(root), dist);
    write('service/main.ts', String(change));
    expect(isBuilt()).toBe(true);
    change();
    expect(isBuilt(), String(change)).toBe(false);
  }
});

test('starts that build at the same time leave one whole build', async () => {
  const root = mkdtempSync(path.join(tmpdir(), 'built-'));
  onTestFinished(() => rmSync(root, { recursive: true }));
  const script = `
    import { mkdirSync, writeFileSync } from 'node:fs';
    import { ${keepBuild.name} as keepBuild } from ${JSON.stringify(new URL('./built.ts', import.meta.url).href)};
    const fresh = 'running-' + process.pid;
    for (let round = 0; round < 200; round++) {
      mkdirSync(fresh);
      for (let file = 0; file < 20; file++) writeFileSync(fresh + '/' + file, '');
      keepBuild(fresh, 'running');
    }`;
  const starts = [1, 2, 3].map(() =>
    spawn(process.execPath, ['--input-type=module', '--eval', script], { cwd: root, stdio: 'inherit' }),
  );
  expect(await Promise.all(starts.map(async (start) => (await once(start, 'exit'))[0]))).toEqual([0, 0, 0]);
  expect(readdirSync(root)).toEqual(['running']);
  expect(readdirSync(path.join(root, 'running'))).toHaveLength(20);
});
