import path from 'node:path';
import { defineConfig } from 'vite';

// Builds the shell beside the interface's desktop copy: its main process, the bridge script and its own pages.
export default defineConfig({
  root: import.meta.dirname,
  envDir: '..',
  publicDir: 'pages',
  ssr: { noExternal: true },
  build: {
    ssr: true,
    target: 'node24',
    outDir: '../dist/desktop',
    emptyOutDir: false,
    rolldownOptions: {
      input: ['main', 'preload'].map((name) => path.join(import.meta.dirname, `${name}.ts`)),
      external: ['electron'],
      output: { format: 'cjs', entryFileNames: '[name].cjs' },
    },
  },
});
