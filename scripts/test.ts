import { spawn } from 'node:child_process';
import { stripVTControlCharacters } from 'node:util';
import { findBrowser, installBrowser } from './browser.ts';

interface Result {
  ok: boolean;
  output: string;
}

/**
 * Runs a tool of the project. What it prints is shown once it has ended, so that checks can run side by side,
 * or at once for one that runs alone.
 */
function run(title: string, [script, ...args]: string[], isAlone = false): Promise<Result> {
  return new Promise((resolve) => {
    const started = Date.now();
    const child = spawn(process.execPath, [`node_modules/${script}`, ...args]);
    let output = '';
    const take = (chunk: string) => {
      const text = stripVTControlCharacters(chunk);
      output += text;
      if (isAlone) process.stdout.write(text);
    };
    child.stdout.setEncoding('utf8').on('data', take);
    child.stderr.setEncoding('utf8').on('data', take);
    child.on('close', (code) => {
      const ok = code === 0;
      const seconds = Math.round((Date.now() - started) / 1000);
      console.log(`\n── ${title}: ${ok ? 'passed' : 'FAILED'} (${seconds} s)`);
      if (!isAlone) console.log(output.trim());
      resolve({ ok, output });
    });
  });
}

/** Prints a point every few seconds while something silent goes on. */
async function showProgress<Value>(title: string, work: Promise<Value>): Promise<Value> {
  process.stdout.write(`${title} `);
  const points = setInterval(() => process.stdout.write('.'), 3000);
  return work.finally(() => clearInterval(points));
}

/** Reads "12 passed" and "1 failed" from a runner's closing lines. */
function count(output: string, word: string): number {
  return Number(output.match(new RegExp(`(\\d+) ${word}`))?.[1] ?? 0);
}

/** Names the flows that passed only when they were tried again, by file and title. CI tries each a second time. */
function listRetried(output: string): string[] {
  const [, list = ''] = output.match(/^ +\d+ flaky\n((?: {4}.+\n)+)/m) ?? [];
  return list
    .split('\n')
    .map((line) => line.replace(/[ ─]+$/, '').trimStart())
    .filter(Boolean);
}

if (!findBrowser()) {
  await showProgress('Getting Chromium for the browser flows', installBrowser());
  console.log();
}
const [types, lint, units, build, desktop] = await showProgress(
  'Checking types, lint, unit and service tests, and building',
  Promise.all([
    run('Types', ['typescript/bin/tsc', '-p', '.']),
    run('Lint', ['@biomejs/biome/bin/biome', 'check', '--error-on-warnings']),
    run('Unit and service tests', ['vitest/vitest.mjs', 'run', '--reporter=default']),
    run('Build', ['vite/bin/vite.js', 'build', '--logLevel', 'warn']),
    run('Desktop build', ['vite/bin/vite.js', 'build', '--mode', 'desktop', '--logLevel', 'warn']),
  ]),
);
let flows: Result = { ok: false, output: '' };
if (build.ok && desktop.ok) {
  console.log('\nRunning the browser flows, which takes a few minutes');
  flows = await run('Browser flows', ['@playwright/test/cli.js', 'test'], true);
}

// Closes with one line for all: each test counts, and each other check as one. A file that could not even be
// loaded has no failed tests, yet fails.
const unitLine = units.output.match(/^ *Tests .*$/m)?.[0] ?? '';
const others = [types, lint, build, desktop];
const countFailed = (output: string, { ok }: Result) => (ok ? 0 : Math.max(1, count(output, 'failed')));
const retried = listRetried(flows.output);
const passed =
  count(unitLine, 'passed') +
  count(flows.output, 'passed') +
  retried.length +
  others.filter(({ ok }) => ok).length;
const failed =
  countFailed(unitLine, units) + countFailed(flows.output, flows) + others.filter(({ ok }) => !ok).length;
if (retried.length) console.log(`\nPassed only when tried again:\n  ${retried.join('\n  ')}`);
console.log(`\n${passed} passed, ${failed} failed`);
process.exit([...others, units, flows].every(({ ok }) => ok) ? 0 : 1);
