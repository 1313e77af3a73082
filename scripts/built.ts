import { createHash } from 'node:crypto';
import { existsSync, globSync, readFileSync, statSync, writeFileSync } from 'node:fs';
import path from 'node:path';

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
const SETTING = /^(VITE_.*|NOTERRA_SERVICE_PORT|NODE_ENV)$/;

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

/** File beside the built pages that keeps the mark. A build that begins removes it. */
const markFile = (folder: string) => path.join(folder, '.built-from');

export const isBuiltFrom = (mark: string, folder: string): boolean =>
  existsSync(markFile(folder)) && readFileSync(markFile(folder), 'utf8') === mark;

export const keepMark = (mark: string, folder: string): void => writeFileSync(markFile(folder), mark);
