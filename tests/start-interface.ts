import { cpSync, globSync, rmSync } from 'node:fs';
import { build, preview } from 'vite';

// Serves the built interface, and beside it the pages that only the flows have: /tests/NAME/index.html.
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
await preview({ build: { outDir } });
