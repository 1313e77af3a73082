import { globSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { transformWithOxc } from 'vite';
import { expect, test } from 'vitest';
import { PREFERENCES } from '../src/preferences/preference-table.ts';

const IMPORT =
  /(?:^|\n)(?:import|export)\s+(type\s+)?(?:[^'";]*?\sfrom\s+)?['"](\.[^'"]+)['"]|(typeof\s+)?import\(\s*'(\.[^']+)'\s*\)/g;

interface Import {
  from: string;
  to: string;
  typeOnly: boolean;
  /** Text that names what is used: the import itself, or the whole file where it loads the other one late. */
  uses: string;
}

function findImports(file: string): Import[] {
  const text = readFileSync(file, 'utf8');
  return [...text.matchAll(IMPORT)].map(([statement, typeOnly, target, typeOf, lazyTarget]) => ({
    from: file,
    to: path.posix.join(path.posix.dirname(file), target ?? lazyTarget ?? ''),
    typeOnly: Boolean(typeOnly ?? typeOf),
    uses: lazyTarget ? text : statement,
  }));
}

const imports = ['src', 'service']
  .flatMap((folder) => readdirSync(folder, { recursive: true, withFileTypes: true }))
  .filter((entry) => entry.isFile() && /(?<!\.test)\.tsx?$/.test(entry.name))
  .map((entry) => path.posix.join(entry.parentPath.replaceAll(path.sep, '/'), entry.name))
  .flatMap(findImports);

/** Imports between the folders of `parent`, with one example for each pair. */
function arrowsWithin(parent: string): Map<string, Map<string, string>> {
  const folderOf = (file: string) =>
    file.startsWith(`${parent}/`) ? file.slice(parent.length + 1).match(/^([^/]+)\//)?.[1] : undefined;
  const arrows = new Map<string, Map<string, string>>();
  for (const { from, to } of imports) {
    const [a, b] = [folderOf(from), folderOf(to)];
    if (!a || !b || a === b) continue;
    arrows.set(a, (arrows.get(a) ?? new Map()).set(b, `${from} → ${to}`));
  }
  return arrows;
}

/** The imports that lead from a folder back to itself; none where there is no such way. */
function findCircle(arrows: Map<string, Map<string, string>>): string[] {
  const done = new Set<string>();
  const follow = (folder: string, way: [folder: string, example: string][]): string[] => {
    const start = way.findIndex(([passed]) => passed === folder);
    if (start >= 0) return way.slice(start).map(([, example]) => example);
    if (done.has(folder)) return [];
    for (const [next, example] of arrows.get(folder) ?? []) {
      const circle = follow(next, [...way, [folder, example]]);
      if (circle.length > 0) return circle;
    }
    done.add(folder);
    return [];
  };
  for (const folder of arrows.keys()) {
    const circle = follow(folder, []);
    if (circle.length > 0) return circle;
  }
  return [];
}

// Screens stand on records, never the other way round.
test('folders never import each other in a circle', () => {
  expect(imports.length).toBeGreaterThan(500);
  const parents = new Set(
    imports.flatMap(({ from }) => {
      const parts = from.split('/').slice(0, -1);
      return parts.map((_, index) => parts.slice(0, index + 1).join('/'));
    }),
  );
  for (const parent of parents) expect(findCircle(arrowsWithin(parent)), parent).toEqual([]);
});

/** Whether a file imports no other file that runs; the service may share its tables and rules. */
function isTable(file: string): boolean {
  return !/^(import|export) (?!type )[^;]* from '\./m.test(readFileSync(file, 'utf8'));
}

test('the service takes only types and tables from the interface, and the interface only types from the service', () => {
  const broken = imports
    .filter(({ typeOnly }) => !typeOnly)
    .filter(({ from, to }) =>
      from.startsWith('service/') ? to.startsWith('src/') && !isTable(to) : to.startsWith('service/'),
    );
  expect(broken.map(({ from, to }) => `${from} → ${to}`)).toEqual([]);
});

/** What migrations may ask of today's code: what time it is, and what earlier versions didn't do yet. */
const FOR_MIGRATIONS = ['daysPassed', 'fillTrackingSystem', 'setPersonsMet', 'settleFields', 'supplyRoles'];

test('migrations use kinds of records, and no rules that change with the product', () => {
  const used = imports
    .filter(({ from, typeOnly }) => from === 'service/older-data.ts' && !typeOnly)
    .filter(({ to }) => to !== 'service/server/store.ts')
    .flatMap(({ to, uses }) => {
      const names = /\{([^}]*)\}/.exec(uses)?.[1]?.match(/(?<!type )\b(?!type )\w+/g) ?? [];
      const text = readFileSync(to, 'utf8');
      return names.filter((name) => !RegExp(`^export const ${name} = (?:kind|list)\\b`, 'm').test(text));
    });
  expect(used.toSorted()).toEqual(FOR_MIGRATIONS);
});

/** Files that run in the process that answers, or would at an import: all that its start leads to. */
function findAnswering(): Set<string> {
  const answering = new Set(['service/main.ts']);
  const from = Map.groupBy(
    imports.filter(({ typeOnly }) => !typeOnly),
    (one) => one.from,
  );
  for (const file of answering) for (const { to } of from.get(file) ?? []) answering.add(to);
  return answering;
}

/** Folders of what goes over people's texts, and what of them may run in the process that answers. */
const READING = /^service\/(?:(?:speakers|texts|writing)\/|models\/(?:ask-model|clean-text|take-answer)\.)/;
const MAY_ANSWER = [
  // Doors, which lead beside it.
  'service/speakers/tasks.ts',
  'service/texts/look-at-document.ts',
  'service/texts/merge-sent.ts',
  'service/texts/tasks.ts',
  'service/writing/tasks.ts',
  // Quick functions, which take a tenth of a second for a megabyte at most. Others call only `escapeHtml` of the second.
  'service/texts/brackets.ts',
  'service/texts/html.ts',
  'service/writing/reading/empty-notes.ts',
  'service/writing/reading/kept-parts.ts',
];

test('what answers reads no texts of people’s, and has done beside it what is meant to be', () => {
  const answering = findAnswering();
  expect(answering.size).toBeGreaterThan(200);
  const reading = [...answering].filter((file) => READING.test(file));
  expect(reading.toSorted()).toEqual(MAY_ANSWER.toSorted());
  const doors = [...answering].flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(/new URL\(\s*'(\.[^']+\.ts)'/g)].map(([, target = '']) =>
      path.posix.join(path.posix.dirname(file), target),
    ),
  );
  expect(doors.length).toBeGreaterThan(20);
  // Short forms are read at once.
  const quick = [...MAY_ANSWER, 'service/server/read-form.ts'];
  expect(doors.filter((file) => answering.has(file) && !quick.includes(file))).toEqual([]);
  const ofHtml = imports.filter(
    ({ from, to, typeOnly }) =>
      to === 'service/texts/html.ts' && !typeOnly && answering.has(from) && !READING.test(from),
  );
  expect(ofHtml.flatMap(({ uses }) => /\{([^}]*)\}/.exec(uses)?.[1]?.match(/\w+/g) ?? [])).toEqual([
    'escapeHtml',
  ]);
});

/** What only Node has. */
const OF_NODE = [
  ...['Buffer', 'clearImmediate', 'global', 'process', 'setImmediate'],
  ...['__dirname', '__filename', 'exports', 'module', 'require'],
  ...['import.meta.dirname', 'import.meta.filename'],
];

/** What only a page has: all that the compiler knows of browsers and Node lacks. */
function findNamesOfPages(): string[] {
  const [library = ''] = globSync('node_modules/@typescript/*/lib/lib.dom.d.ts');
  const names = [...readFileSync(library, 'utf8').matchAll(/^declare (?:var|function) (\w+)/gm)].map(
    ([, name = '']) => name,
  );
  // Node's own navigator tells of the machine, not of a person's browser.
  return names.filter((name) => !(name in globalThis) || name === 'navigator');
}

/** Those of `names` that a file uses without declaring them. */
async function findUsed(file: string, names: string[]): Promise<string[]> {
  const define = Object.fromEntries(names.map((name) => [name, `FOREIGN.${name}`]));
  const { code } = await transformWithOxc(readFileSync(file, 'utf8'), file, { define, sourcemap: false });
  return [...new Set([...code.matchAll(/FOREIGN\.([\w.]+)/g)].map(([, name]) => `${file}: ${name}`))];
}

// The compiler checks both sides at once, and takes the names of either for known.
test('pages use nothing that only Node has, and what runs in Node nothing that only pages have', async () => {
  const files = (pattern: string) =>
    globSync(pattern, { exclude: ['**/*.test.*', '**/*.d.ts'] }).map((file) =>
      file.replaceAll(path.sep, '/'),
    );
  const shared = imports
    .filter(({ from, to, typeOnly }) => from.startsWith('service/') && to.startsWith('src/') && !typeOnly)
    .map(({ to }) => to);
  const inPages = files('{src/**/*.{ts,tsx},desktop/pages/*.js}');
  const inNode = [...files('{service,desktop,scripts}/**/*.ts'), ...new Set(shared)];

  const namesOfPages = findNamesOfPages();
  expect(namesOfPages).toContain('location');
  const foreign = await Promise.all([
    ...inPages.map((file) => findUsed(file, OF_NODE)),
    ...inNode.map((file) => findUsed(file, namesOfPages)),
  ]);
  expect(foreign.flat()).toEqual([]);
});

/** What Safari 17 lacks, the oldest browser in which pages run. `older-browsers.ts` brings a few others. */
const TOO_NEW = [
  ...[
    'AbortSignal.any',
    'ClipboardItem.supports',
    'Error.isError',
    'Iterator',
    'Math.f16round',
    'Math.sumPrecise',
  ],
  ...[
    'Object.groupBy',
    'Promise.try',
    'ReadableStream.from',
    'RegExp.escape',
    'URLPattern',
    'Uint8Array.fromBase64',
  ],
  ...['cancelIdleCallback', 'document.startViewTransition', 'requestIdleCallback', 'scheduler'],
];

/** Functions of lists, called on what only goes through them once. */
const ITERATOR_HELPER =
  /(?<!Object|\.)\.(?:entries|keys|matchAll|values)\([^()]*\)\s*\.(?:drop|every|filter|find|flatMap|forEach|map|reduce|some|take|toArray)\(/;

test('pages run in the oldest browser that is named', async () => {
  const files = globSync('src/**/*.{ts,tsx}', { exclude: ['**/*.test.*', '**/*.d.ts'] });
  const used = await Promise.all(files.map((file) => findUsed(file, TOO_NEW)));
  expect(used.flat()).toEqual([]);
  expect(files.filter((file) => ITERATOR_HELPER.test(readFileSync(file, 'utf8')))).toEqual([]);
});

// Exceptions: the application's state is offered whole, with actions that no screen needs yet.
const OFFERED_WHOLE = ['src/core/store.ts'];

test('a name is exported only where another file uses it', () => {
  const files = globSync(['*.ts', '{src,service,desktop,scripts,tests}/**/*.{ts,tsx,mjs}']).map((file) =>
    file.replaceAll(path.sep, '/'),
  );
  const used = new Set(
    files
      .flatMap(findImports)
      .flatMap(({ to, uses }) => uses.match(/\w+/g)?.map((name) => `${to}: ${name}`) ?? []),
  );
  const needless = files
    .filter((file) => !OFFERED_WHOLE.includes(file))
    .flatMap((file) =>
      [
        ...readFileSync(file, 'utf8').matchAll(
          /^export (?:async )?(?:function|const|class|interface|type) (\w+)/gm,
        ),
      ].map(([, name]) => `${file}: ${name}`),
    )
    .filter((name) => !used.has(name));
  expect(needless).toEqual([]);
});

/** Who ends what feeds a meeting, and where. Each of them is a press, or told to whoever may be talking. */
const ENDERS = [
  'held-meeting.ts: a logout',
  'held-meeting.ts: a press',
  'held-meeting.ts: another source',
  'held-meeting.ts: its owner',
  'held-meeting.ts: the end of the meeting',
  'held-meeting.ts: the end of the meeting',
  'recording-bar.tsx: a press',
  'recording-watch.tsx: another address',
  'use-meeting-call.ts: a press',
  'use-meeting-call.ts: long silence',
];

test('a recording ends by those on a list, and one file opens its microphone', () => {
  const files = globSync('src/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] });
  const ends = files.flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(/\.(?:disconnect|endAndTell|#stopSource)\(\s*([^\s,)][^,)]*)/g)]
      // The methods themselves pass it on.
      .filter(([, by]) => by !== 'by')
      .map(([, by = '']) => `${path.basename(file)}: ${by.replaceAll("'", '')}`),
  );
  expect(ends.toSorted()).toEqual(ENDERS);
  const openers = imports.filter(
    ({ uses, to }) => to === 'src/audio/streams.ts' && uses.includes('getAudioStream'),
  );
  expect(openers.map(({ from }) => from).toSorted()).toEqual([
    'src/audio/microphone-test.ts',
    'src/capture/recording/record-meeting.ts',
  ]);
});

test('the name of a query key is written once, so that what a change refreshes is what was read', () => {
  const names = globSync('src/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] }).flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(/(?:queryKey: |refresh: .*|Key = .*)\[\s*'([a-z-]+)'/g)].map(
      ([, name]) => name,
    ),
  );
  // Settings that are read together share a key.
  names.push(...new Map(Object.values(PREFERENCES).map(({ read, queryKey }) => [read, queryKey])).values());
  expect(names.length).toBeGreaterThan(50);
  expect(names.filter((name, index) => names.indexOf(name) !== index)).toEqual([]);
});

test('what the interface itself refuses has words for people', () => {
  const codes = globSync('src/**/*.{ts,tsx}', { exclude: ['**/*.test.*'] }).flatMap((file) =>
    [...readFileSync(file, 'utf8').matchAll(/new (?:Service)?Error\('([a-z_]+)'/g)].map(([, code]) => code),
  );
  expect(codes.length).toBeGreaterThan(10);
  const texts = readFileSync('src/core/api/error-texts.ts', 'utf8');
  expect(codes.filter((code) => !texts.includes(`'${code}',`))).toEqual([]);
});

test('files that ARCHITECTURE.md names are there', () => {
  const files = globSync('{src,service,tests}/**/*.{ts,tsx,md}').map(
    (file) => `/${file.replaceAll(path.sep, '/')}`,
  );
  const named = readFileSync('ARCHITECTURE.md', 'utf8').match(/[\w/-]+(?:\.\w+)*\.(?:tsx?|md)\b/g) ?? [];
  expect(named.length).toBeGreaterThan(30);
  expect(named.filter((name) => !files.some((file) => file.endsWith(`/${name}`)))).toEqual([]);
});
