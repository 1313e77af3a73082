import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, globSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { type BuiltInterface, readInterface } from '../service/server/built-interface.ts';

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

/** Puts a build where later starts find it. Another start may do the same at this moment: one of both stays, as a whole. */
export function keepBuild(fresh: string, folder: string): void {
  const former = `${fresh}-former`;
  try {
    if (existsSync(folder)) renameSync(folder, former);
    renameSync(fresh, folder);
  } catch {
    // The other one was faster.
  }
  for (const one of [former, fresh]) rmSync(one, { recursive: true, force: true });
}

/** The built interface, which is built first where something has changed. */
export async function builtInterface(): Promise<BuiltInterface> {
  const folder = 'dist/running';
  const mark = markOfSources();
  if (isBuiltFrom(mark, folder)) return readInterface(folder);
  console.log('Building the interface …');
  // Other starts may build it at the same time.
  const fresh = `${folder}-${process.pid}`;
  const options = ['build', '--outDir', fresh, '--bypass-lock', '--logLevel', 'error'];
  const build = spawn(process.execPath, ['node_modules/vite/bin/vite.js', ...options], { stdio: 'inherit' });
  // A start that fails meanwhile leaves nothing behind.
  process.once('exit', () => {
    build.kill();
    rmSync(fresh, { recursive: true, force: true });
  });
  const [code] = await once(build, 'exit');
  if (code !== 0) process.exit(code ?? 1);
  keepMark(mark, fresh);
  const built = readInterface(fresh);
  keepBuild(fresh, folder);
  return built;
}
