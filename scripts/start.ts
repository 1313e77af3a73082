import { type ChildProcess, spawn } from 'node:child_process';

// Runs the local service and the interface side by side; when one ends, so does the other.
const parts: ChildProcess[] = [
  spawn(process.execPath, ['service/main.ts'], { stdio: 'inherit' }),
  spawn(process.execPath, ['node_modules/vite/bin/vite.js', '--logLevel', 'warn'], { stdio: 'inherit' }),
];

for (const part of parts) {
  part.on('exit', (code) => {
    for (const other of parts) other.kill();
    process.exitCode ||= code ?? 0;
  });
}
for (const signal of ['SIGINT', 'SIGTERM'] as const) {
  process.on(signal, () => {
    for (const part of parts) part.kill();
  });
}
