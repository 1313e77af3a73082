import { spawn } from 'node:child_process';
import { stripVTControlCharacters } from 'node:util';
import { installBrowser } from './browser.ts';

/** Runs a tool of the project and shows what it prints once it has ended, so that checks can run side by side. */
function run(title: string, script: string, ...args: string[]): Promise<{ ok: boolean; output: string }> {
  return new Promise((resolve) => {
    const started = Date.now();
    const child = spawn(process.execPath, [`node_modules/${script}`, ...args]);
    let printed = '';
    child.stdout.on('data', (chunk) => (printed += chunk));
    child.stderr.on('data', (chunk) => (printed += chunk));
    child.on('close', (code) => {
      const ok = code === 0;
      const output = stripVTControlCharacters(printed);
      console.log(
        `\n── ${title}: ${ok ? 'passed' : 'FAILED'} (${Math.round((Date.now() - started) / 1000)} s)`,
      );
      console.log(output.trim());
      resolve({ ok, output });
    });
  });
}

/** Reads "12 passed" and "1 failed" from a runner's closing lines. */
function count(output: string, word: string): number {
  return Number(output.match(new RegExp(`(\\d+) ${word}`))?.[1] ?? 0);
}

await installBrowser();
const [types, lint, units, build, desktop] = await Promise.all([
  run('Types', 'typescript/bin/tsc', '-p', '.'),
  run('Lint', '@biomejs/biome/bin/biome', 'check', '--error-on-warnings'),
  run('Unit and service tests', 'vitest/vitest.mjs', 'run', '--reporter=default'),
  run('Build', 'vite/bin/vite.js', 'build', '--logLevel', 'warn'),
  run('Desktop build', 'vite/bin/vite.js', 'build', '--mode', 'desktop', '--logLevel', 'warn'),
]);
const flows =
  build.ok && desktop.ok
    ? await run('Browser flows', '@playwright/test/cli.js', 'test')
    : { ok: false, output: '' };

// Closes with one line for all: each test counts, and each other check as one.
const unitLine = units.output.match(/^ *Tests .*$/m)?.[0] ?? '';
const others = [types, lint, build, desktop];
const passed =
  count(unitLine, 'passed') + count(flows.output, 'passed') + others.filter(({ ok }) => ok).length;
const failed =
  count(unitLine, 'failed') + count(flows.output, 'failed') + others.filter(({ ok }) => !ok).length;
console.log(`\n${passed} passed, ${failed} failed`);
process.exit([...others, units, flows].every(({ ok }) => ok) ? 0 : 1);
