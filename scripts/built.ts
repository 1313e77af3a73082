import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, globSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { readSettings } from '../service/server/settings.ts';

/** What the built interface is made of. The list of packages stands for the packages. */
const SOURCES = [
  'src/**',
  'public/**',
  'scripts/**',
  'desktop/*.ts',
  'index.html',
  'vite.config.ts',
  'package*.json',
  '.env*',
];

/** Settings that a build takes from the environment. */
const SETTING = /^(VITE_.*|NODE_ENV)$/;

/** Mark of the sources and settings as they are now. Another one means that the interface has to be built anew. */
export function markOfSources(root = '.'): string {
  const files = globSync(SOURCES, { cwd: root }).map((file) => {
    // Editors leave links that lead nowhere.
    const { mtimeMs, size } = statSync(path.join(root, file), { throwIfNoEntry: false }) ?? {};
    return [file, mtimeMs, size];
  });
  const settings = Object.entries(process.env).filter(([name]) => SETTING.test(name));
  return createHash('sha256')
    .update(JSON.stringify([files.sort(), settings.sort()]))
    .digest('hex');
}

/** File beside the built pages that keeps the mark. */
const markFile = (folder: string) => path.join(folder, '.built-from');

export const isBuiltFrom = (mark: string, folder: string): boolean =>
  existsSync(markFile(folder)) && readFileSync(markFile(folder), 'utf8') === mark;

export const keepMark = (mark: string, folder: string): void => writeFileSync(markFile(folder), mark);

/** Folder of the built interface, which is built first where something has changed. */
export async function builtInterface(): Promise<string> {
  const folder = 'dist/running';
  const mark = markOfSources();
  if (isBuiltFrom(mark, folder)) return folder;
  console.log('Building the interface …');
  // Starts with other ports may read or build it at the same time.
  const fresh = `${folder}-${readSettings().interfacePort}`;
  const options = ['build', '--outDir', fresh, '--bypass-lock', '--logLevel', 'error'];
  const [code] = await once(
    spawn(process.execPath, ['node_modules/vite/bin/vite.js', ...options], { stdio: 'inherit' }),
    'exit',
  );
  if (code !== 0) process.exit(code ?? 1);
  keepMark(mark, fresh);
  rmSync(folder, { recursive: true, force: true });
  renameSync(fresh, folder);
  return folder;
}
