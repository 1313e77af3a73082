import { type ChildProcess, type StdioOptions, spawn } from 'node:child_process';
import { isBuiltFrom, keepMark, markOfSources } from './built.ts';
import { findTakenPort } from './ports.ts';

// Runs the local service and the interface side by side; when one ends, so does the other. With "dev", the
// interface comes from Vite's development server, which shows changes to the code at once.
const VITE = 'node_modules/vite/bin/vite.js';
const isDevelopment = process.argv.includes('dev');

/**
 * Folder of the built interface. The service's address is in it, so it belongs to this start alone, and others in the
 * same checkout don't matter.
 */
const BUILD_FOLDER = `dist/running-${process.env.PORT ?? '3001'}`;
const OWN_BUILD = ['--outDir', BUILD_FOLDER, '--bypass-lock'];

const parts: ChildProcess[] = [];

/** Time that the parts have to end by themselves. One that is busy hears no signal. */
const GRACE_MS = 3000;

function end(code: number | null): void {
  process.exitCode ||= code ?? 0;
  for (const part of parts) part.kill();
  setTimeout(() => {
    for (const part of parts) part.kill('SIGKILL');
  }, GRACE_MS).unref();
}

function run(args: string[], stdio: StdioOptions = 'inherit'): ChildProcess {
  const part = spawn(process.execPath, args, { stdio });
  parts.push(part);
  return part;
}

for (const signal of ['SIGINT', 'SIGTERM'] as const) process.on(signal, () => end(0));

const problem = await findTakenPort();
if (problem) {
  console.error(problem);
  process.exit(1);
}

const service = run(['service/main.ts'], ['inherit', 'pipe', 'inherit']).on('exit', end);

/** The service's lines tell where to go, so they wait until there is something to see. */
function serveInterface(): void {
  run([VITE, ...(isDevelopment ? [] : ['preview', ...OWN_BUILD]), '--logLevel', 'warn']).on('exit', end);
  service.stdout?.pipe(process.stdout);
}

const mark = markOfSources();
if (isDevelopment || isBuiltFrom(mark, BUILD_FOLDER)) serveInterface();
else {
  console.log('Building the interface …');
  run([VITE, 'build', ...OWN_BUILD, '--logLevel', 'error']).on('exit', (code) => {
    if (code !== 0) return end(code);
    keepMark(mark, BUILD_FOLDER);
    serveInterface();
  });
}
