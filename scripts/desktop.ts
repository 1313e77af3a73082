import { spawn } from 'node:child_process';
import { createRequire } from 'node:module';
import { build } from 'vite';

// Runs the desktop application on the interface that "npm start" serves.

function stop(message: string): never {
  console.error(`\n${message}`);
  process.exit(1);
}

/** Path of Electron's program, which its package downloads when it is first asked. */
function findElectron(): string {
  try {
    return createRequire(import.meta.url)('electron');
  } catch {
    return stop(`Electron's program is missing and could not be downloaded.
Give this machine access to github.com or name a mirror in ELECTRON_MIRROR, then try again.`);
  }
}

const address = `http://localhost:${process.env.PORT ?? '3001'}`;
await fetch(address).catch(() =>
  stop(`Nothing answers on ${address}. Run "npm start" in another terminal first.`),
);
const electron = findElectron();
await build({ configFile: 'desktop/vite.config.ts', logLevel: 'warn' });
spawn(electron, ['.', ...process.argv.slice(2)], { stdio: 'inherit' }).on('exit', (code) => {
  process.exitCode = code ?? 0;
});
