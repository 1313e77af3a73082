// Installs what is missing, then runs a script with the project's own Node:
//   node scripts/run.mjs scripts/start.ts [arguments]
// It runs on any Node from 20 on, before anything is installed, hence plain JavaScript.
import { spawn } from 'node:child_process';
import { createHash } from 'node:crypto';
import { once } from 'node:events';
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { fileURLToPath } from 'node:url';

const root = path.dirname(path.dirname(fileURLToPath(import.meta.url)));
const windows = process.platform === 'win32';
const node = path.join(root, 'node_modules', 'node', 'bin', windows ? 'node.exe' : 'node');
const stamp = path.join(root, 'node_modules', '.installed');
const wanted = createHash('sha256')
  .update(readFileSync(path.join(root, 'package-lock.json')))
  .digest('hex');

if (!existsSync(node) || !existsSync(stamp) || readFileSync(stamp, 'utf8') !== wanted) {
  process.stdout.write('Installing packages. The first time, this takes a minute or more ');
  // npm itself is silent meanwhile.
  const points = setInterval(() => process.stdout.write('.'), 2000);
  const install = ['install', '--no-audit', '--no-fund', '--loglevel=error'];
  const npm = spawn('npm', install, { cwd: root, stdio: 'inherit', shell: windows });
  const [status] = await once(npm, 'exit');
  clearInterval(points);
  console.log();
  if (status !== 0) process.exit(status ?? 1);
  writeFileSync(stamp, wanted);
}

const [script, ...rest] = process.argv.slice(2);
const child = spawn(node, [script, ...rest], { cwd: root, stdio: 'inherit' });
/** Ends the script within three seconds. One that is busy hears no signal. */
function end(signal) {
  child.kill(signal);
  setTimeout(() => child.kill('SIGKILL'), 3000).unref();
}
// A signal to this process is meant for the script.
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, end);
child.on('exit', (code) => process.exit(code ?? 1));
// npm passes no signal on when it is ended itself.
const parent = process.ppid;
if (process.env.npm_lifecycle_event) {
  setInterval(() => process.ppid !== parent && end('SIGTERM'), 1000).unref();
}
