import react from '@vitejs/plugin-react';
import { build, type Plugin } from 'vite';
import { defineConfig } from 'vitest/config';
import { PAGE_POLICY } from './desktop/page-policy.ts';
import { icons } from './scripts/icons-plugin.ts';

/** Builds the desktop application's shell beside its copy of the interface, whose page gets its policy. */
const desktopShell = (): Plugin => ({
  name: 'noterra-desktop-shell',
  apply: 'build',
  transformIndexHtml: () => [
    {
      tag: 'meta',
      attrs: { 'http-equiv': 'Content-Security-Policy', content: PAGE_POLICY },
      injectTo: 'head-prepend',
    },
  ],
  async closeBundle() {
    await build({ configFile: 'desktop/vite.config.ts', logLevel: 'warn' });
  },
});

const LAZY_SELECT = '\0lazy-select';

/**
 * MUI's text field can also be a select, and brings all menus along for that. They are loaded once a field is
 * one, so that the sign-in page comes quickly.
 */
const lazySelects = (): Plugin => ({
  name: 'noterra-lazy-selects',
  apply: 'build',
  enforce: 'pre',
  resolveId: (id, importer) =>
    importer?.endsWith('/TextField/TextField.mjs') && id.includes('/Select/') ? LAZY_SELECT : undefined,
  load: (id) =>
    id === LAZY_SELECT
      ? `import { createElement, lazy, Suspense } from 'react';
const Select = lazy(() => import('@mui/material/Select'));
const LazySelect = (props) => createElement(Suspense, null, createElement(Select, props));
export default Object.assign(LazySelect, { muiName: 'Select' });`
      : undefined,
});

const UNUSED_FETCH = '\0unused-fetch';

/** Leaves out one of the ways in which axios sends requests: browsers have the one before it. */
const withoutFetch = (): Plugin => ({
  name: 'noterra-without-fetch',
  apply: 'build',
  enforce: 'pre',
  resolveId: (id, importer) =>
    id === './fetch.js' && importer?.endsWith('/axios/lib/adapters/adapters.js') ? UNUSED_FETCH : undefined,
  load: (id) =>
    id === UNUSED_FETCH
      ? 'export const getFetch = () => undefined; export const isFetchAdapter = () => false;'
      : undefined,
});

/**
 * Scripts that hold what is loaded together, since each file takes a way to the server and back. A script holds what
 * matches and all that this imports, but for what an earlier script holds. So none ever needs a later one.
 */
const SCRIPTS = [
  { name: 'start', tags: ['$initial' as const] },
  // Pages that need no sign-in.
  { name: 'open', test: /src.(sign-in.password-re|sharable-pages.external-sharable-page)/ },
  { name: 'signed-in', test: /src.(app.routes|dashboard.dashboard)\.tsx$/ },
  // What goes on with notes and recordings, wherever the member is.
  { name: 'under-way', test: /src.(notes.typed-notes|capture.recording.resume-meetings)\.ts$/ },
  // Phone fields bring the numbers of all countries along.
  { name: 'controls', test: /src.ui.(?!.*phone)|virtual:icon/, minShareCount: 3 },
];

// "--mode desktop" builds the copy that the desktop application loads from its own files.
export default defineConfig(({ command, mode }) => {
  // Otherwise the service hands out the interface, which then finds it at its own address.
  if (command === 'serve' || mode === 'desktop') {
    process.env.VITE_LOCAL_SERVICE_URL ??= `http://localhost:${process.env.NOTERRA_SERVICE_PORT ?? '5000'}`;
  }
  return {
    base: mode === 'desktop' ? './' : '/',
    plugins: [react(), icons(), lazySelects(), withoutFetch(), mode === 'desktop' && desktopShell()],
    server: { port: Number(process.env.PORT ?? 3001), strictPort: true },
    build: {
      outDir: mode === 'desktop' ? 'dist/desktop' : 'dist/web',
      emptyOutDir: true,
      chunkSizeWarningLimit: 1500,
      rolldownOptions: { output: { codeSplitting: { groups: SCRIPTS } } },
    },
    test: {
      include: ['{src,service,desktop,scripts,tests}/**/*.test.{ts,tsx}'],
      environment: 'node',
      // A process for each file would load the libraries anew each time, which takes longer than the tests.
      isolate: false,
      setupFiles: ['tests/fresh-modules.ts'],
      // Limits only end what hangs. On a machine that does much else, work of a second takes half a minute.
      testTimeout: 600_000,
      hookTimeout: 600_000,
    },
  };
});
