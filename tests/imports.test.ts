import { readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';

const SHARED = ['core', 'ui'];
/** The two files that join the areas. */
const JOINING = ['src/core/routes.tsx', 'src/core/main.tsx'];

interface Import {
  from: string;
  to: string;
  typeOnly: boolean;
}

function findImports(file: string): Import[] {
  const source = readFileSync(file, 'utf8');
  const pattern =
    /(?:^|\n)(?:import|export)\s+(type\s+)?[^'";]*?from\s+'(\.[^']+)'|import\(\s*'(\.[^']+)'\s*\)/g;
  return [...source.matchAll(pattern)].map(([, typeOnly, target, lazyTarget]) => ({
    from: file,
    to: path.posix.join(path.posix.dirname(file), target ?? lazyTarget ?? ''),
    typeOnly: Boolean(typeOnly),
  }));
}

/** A file that runs nothing else holds tables and rules that the service may share. */
function isTable(file: string): boolean {
  return !/^(import|export) (?!type ).* from /m.test(readFileSync(file, 'utf8'));
}

function isAllowed({ from, to, typeOnly }: Import): boolean {
  const [fromPart, fromArea = ''] = from.split('/');
  const [toPart, toArea = ''] = to.split('/');
  if (fromPart === 'service') return toPart !== 'src' || typeOnly || isTable(to);
  if (toPart !== 'src') return toPart !== 'service';
  if (fromArea === toArea || SHARED.includes(toArea) || JOINING.includes(from)) return true;
  // Another area's data, never its screens; and shared code knows no area at all.
  // The player and the transcript are the exception: they stand on the pages of several areas.
  return !SHARED.includes(fromArea) && (to.endsWith('.ts') || toArea === 'media');
}

test('code imports only what its folder may know', () => {
  const files = ['src', 'service'].flatMap((folder) =>
    readdirSync(folder, { recursive: true, withFileTypes: true })
      .filter((entry) => entry.isFile() && /(?<!\.test)\.tsx?$/.test(entry.name))
      .map((entry) => path.posix.join(entry.parentPath.replaceAll(path.sep, '/'), entry.name)),
  );
  const broken = files.flatMap(findImports).filter((each) => !isAllowed(each));
  expect(files.length).toBeGreaterThan(50);
  expect(broken.map(({ from, to }) => `${from} → ${to}`)).toEqual([]);
});
