import { cpSync, globSync, rmSync } from 'node:fs';
import { build } from 'vite';
import { startService } from '../service/main.ts';
import { readInterface } from '../service/server/built-interface.ts';
import { readSettings } from '../service/server/settings.ts';
import { followPassedTime } from './passed-time.ts';

/** Adds to the built interface the pages that only the flows have: /tests/NAME/index.html. */
async function addTestPages(): Promise<string> {
  const outDir = 'dist/tests';
  rmSync(outDir, { recursive: true, force: true });
  cpSync('dist/web', outDir, { recursive: true });
  const input = globSync('tests/*/index.html');
  await build({
    logLevel: 'error',
    publicDir: false,
    build: {
      outDir,
      emptyOutDir: false,
      // The product's groups of scripts are those of one page.
      rolldownOptions: { input, output: { codeSplitting: true } },
    },
  });
  return outDir;
}

// Each run of the browser flows begins with empty data.
rmSync(readSettings().dataFolder, { recursive: true, force: true });
await startService(addTestPages().then(readInterface));
followPassedTime();
